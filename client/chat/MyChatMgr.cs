namespace Tidewarden.Client;

/// <summary>The chat.</summary>
public sealed class MyChatMgr : ComponentSingleton<MyChatMgr>
{
    public const int MostSpeakerTips = 3;

    public enum RoomType { None, Private, Global, Union, Dragon }

    /// <summary>The player wants the bar with the latest message on the wheel's page.</summary>
    public bool CanShowChatTip
    {
        get => Prefs.GetInt(ChatTipKey, 1) == 1;
        set => Prefs.SetInt(ChatTipKey, value ? 1 : 0);
    }

    public bool IsUnionChatOpen { get; internal set; }

    /// <summary>The messages of this login, the oldest first.</summary>
    public List<pb.ChatMsg> Received { get; } = [];

    /// <summary>How often this player has seen the tip about loudspeakers.</summary>
    public int SpeakerTipCount
    {
        get => Prefs.GetInt(SpeakerTipKey);
        set => Prefs.SetInt(SpeakerTipKey, value);
    }

    public bool CanShowSpeakerTip => SpeakerTipCount < MostSpeakerTips;

    private static string ChatTipKey => StringUtils.Format(PrefsKeys.ChatTipActive, Global.userData.uid);

    private static string SpeakerTipKey => StringUtils.Format(PrefsKeys.SpeakerTip, Global.userData.uid);

    /// <summary>True for female.</summary>
    public bool Sex { get; private set; } = true;

    public string GetRoomId(RoomType type) => type.ToString();

    public void OnRecvMessage(pb.ChatMsg message) => Received.Add(message);

    public void Init(JsonNode? chat) => Sex = chat.GetString("sex") != "m";
}
