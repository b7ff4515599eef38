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

    /// <summary>The middle of the island that is visited.</summary>
    public static readonly Vector3 VisitSite = Home + new Vector3(-200, 0, 0);

    /// <summary>The middle of the gold mine.</summary>
    public static readonly Vector3 MineSite = Home + new Vector3(-400, 0, 0);

    /// <summary>The middle of the island that is attacked or helped.</summary>
    public static readonly Vector3 AttackSite = Home + new Vector3(200, 0, 0);

    /// <summary>The middle of a raid's three islands.</summary>
    public static readonly Vector3 RaidSite = Home + new Vector3(400, 0, 0);

    /// <summary>Makes a template at a place, where it then wakes up.</summary>
    public static void Place(string template, Node? parent, Vector3 site)
    {
        Node node = GameAssets.Load<Template>(template)!.Instantiate(parent, active: false);
        node.Position = site;
        node.SetActive(true);
    }
}
