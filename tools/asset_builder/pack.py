#!/usr/bin/env python3
"""Packs resources into a bundle that the game can fetch (game/outside/asset_bundles.h).

    pack.py FOLDER BUNDLE PATH ..     what lies in FOLDER below the resource paths, such as Atlases/Icon or Sound

A web server offers it as DIR/VERSION/NAME; the table AssetsVersionConfig says where, and in which version.
"""
import sys
import zipfile
from pathlib import Path


def main():
    if len(sys.argv) < 4:
        raise SystemExit(__doc__)
    folder, bundle, *paths = sys.argv[1:]
    files = [file for file in sorted(Path(folder).rglob("*"))
             if file.is_file() and str(file.relative_to(folder)).startswith(tuple(path + end for path in paths for end in "/."))]
    if not files:
        raise SystemExit(f"there is nothing below {' or '.join(paths)}")
    with zipfile.ZipFile(bundle, "w", zipfile.ZIP_DEFLATED) as archive:
        for file in files:
            archive.write(file, file.relative_to(folder))
    print(f"{len(files)} resources, {max(1, Path(bundle).stat().st_size >> 20)} MB")


if __name__ == "__main__":
    main()
