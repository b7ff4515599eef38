namespace Tidewarden.Client;

/// <summary>Who holds a <see cref="Client.GameState"/>. The value is the number of the holder's bit.</summary>
public enum GameStateChannel
{
    Game = 0,
    GameState = 1,
    GameStateUtils = 2,
    Guide = 3,
    Popup = 4,
    Wheel = 5,
    CameraStatus = 7,
    CameraFocusing = 8,
    DisableCamera = 9,
    Attack = 10,
    Steal = 11,
    Map = 12,
    CapturePhoto = 13,
    FindNewIsland = 14,
    Seabed = 15,
    Union = 16,
    UnionCompetition = 17,
    BrokeProtect = 18,
    KeepStateOnEnable = 20,
    UIIslandUpgrade = 21,
    UIMenu = 22,
    UIInform = 23,
    Help = 24,
    Dungeon = 25,
    WheelEvent = 26,
    WheelCollectionAnim = 27,
    Destiny = 28,
    Seal = 29,
}
