namespace Tidewarden.Client;

/// <summary>The chat.</summary>
public sealed class MyChatMgr : ComponentSingleton<MyChatMgr>
{
    public const int MostSpeakerTips = 3;

    /// <summary>How often this player has seen the tip about loudspeakers.</summary>
    public int SpeakerTipCount
    {
        get => Prefs.GetInt(SpeakerTipKey);
        set => Prefs.SetInt(SpeakerTipKey, value);
    }

    public bool CanShowSpeakerTip => SpeakerTipCount < MostSpeakerTips;

    private static string SpeakerTipKey => StringUtils.Format(PrefsKeys.SpeakerTip, Global.userData.uid);

    /// <summary>True for female.</summary>
    public bool Sex { get; private set; } = true;

    public void Init(JsonNode? chat) => Sex = chat.GetString("sex") != "m";
}
