namespace Tidewarden.Client;

/// <summary>Where things stand in the world of the main scene.</summary>
public static class MainSceneLayout
{
    /// <summary>The layer of what only the wheel's camera sees.</summary>
    public const string WheelLayer = "Wheel";

    /// <summary>The middle of the player's island, on the sea's surface. Scenery and cameras are placed from here.</summary>
    public static readonly Vector3 Home = new(0, Global.seaPlaneY, 0);

    /// <summary>The middle of the wheel's face, above the pier.</summary>
    public static readonly Vector3 Helm = Home + new Vector3(0, 5.58f, -20.1f);
}
