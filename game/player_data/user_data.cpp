namespace player_data {

}
