#pragma once
#include <string>
#include <vector>

// Commands that show fighters on a battlefield before they can fight by themselves. False for any other command.
//     battlefield MAP TERRAIN               its road, edges and camera
//     fighter NAME MODEL X [left]           later ones stand in front
//     follow NAME                           with the camera
//     play NAME CLIP                        once over, it stands idle
//     speed NAME X                          runs or slides along the ground; a wall ends it
//     leap NAME SPEED                       upwards
//     effect PATH NAME [UP [ALONG]]         where the fighter stands, turned as it is turned
//     flash NAME                            white for a moment
//     fade NAME SECONDS                     and is gone
//     shake STRENGTH SECONDS
bool RunOnBattlefield(const std::vector<std::string>& words);
