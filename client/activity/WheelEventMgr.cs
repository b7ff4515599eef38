namespace Tidewarden.Client;

/// <summary>Events played on the wheel.</summary>
public sealed class WheelEventMgr : ComponentSingleton<WheelEventMgr>
{
    /// <summary>Null until it has been downloaded.</summary>
    public Sprite? EntranceIconSprite => null;

    public bool IsScoreConfigOnline(WheelEventScoreID id) => false;
}

/// <summary>What the event gives points for.</summary>
public enum WheelEventScoreID { WheelHelp = 5 }
