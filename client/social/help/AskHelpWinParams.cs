namespace Tidewarden.Client;

public enum AskHelpWinSence { None }

/// <summary>All that <see cref="UIAskForHelp"/> shows, and whom it tells.</summary>
public sealed class AskHelpWinParams
{
    private Func<bool>? _isGlobalSendButtonColorful, _isUnionSendButtonColorful;

    /// <param name="friendList">Is sorted in place: those first from whom an answer is most likely.</param>
    /// <param name="recommendFriendList">Shown to a player without friends.</param>
    public AskHelpWinParams(
        List<FriendData>? friendList, Action<List<FriendData>>? onFriendSendClick, Action<FriendData>? onFriendNotifyClick = null,
        List<RelationData>? recommendFriendList = null, AskHelpWinSence askHelpSence = AskHelpWinSence.None)
    {
        this.friendList = friendList ?? [];
        recommendList = recommendFriendList ?? [];
        OnFriendSendClick = onFriendSendClick;
        OnFriendNotifyClick = onFriendNotifyClick;
        askHelpWinSence = askHelpSence;
        this.friendList.Sort((one, other) => Likelihood(other).CompareTo(Likelihood(one)));
    }

    public enum BtnColor { Orange, Green }

    public bool IsShowGlobal { get; private set; }
    public bool IsShowGlobalVideoIcon { get; private set; }
    public Action? OnGlobalSendClick { get; private set; }
    public string GlobalDescription { get; private set; } = "";

    public bool IsShowUnion { get; private set; }
    public Action? OnUnionSendClick { get; private set; }
    public string UnionDescription { get; private set; } = "";

    public List<FriendData> friendList { get; }
    public List<RelationData> recommendList { get; }
    public Action<List<FriendData>>? OnFriendSendClick { get; }
    public Action<FriendData>? OnFriendNotifyClick { get; }
    public AskHelpWinSence askHelpWinSence { get; }

    public string TxtTitle { get; private set; } = Language.GetText("AskForHelp.Title");
    public string TxtBtn { get; private set; } = Language.GetText("AskForHelp.Friend.Send");
    public BtnColor BottomBtnColor { get; private set; }

    /// <summary>Shown above everything else.</summary>
    public Template? PrefTopInsert { get; private set; }

    /// <summary>Adds the section that asks everybody.</summary>
    public void SetGlobalInfo(Action? onGlobalSendClick, Func<bool>? isColorful, string? description = null, bool showVideoIcon = false)
    {
        IsShowGlobal = true;
        OnGlobalSendClick = onGlobalSendClick;
        _isGlobalSendButtonColorful = isColorful;
        GlobalDescription = OrDefault(description);
        IsShowGlobalVideoIcon = showVideoIcon;
    }

    /// <summary>Adds the section that asks the union.</summary>
    public void SetUnionInfo(Action? onUnionSendClick, Func<bool>? isColorful, string? description = null)
    {
        IsShowUnion = true;
        OnUnionSendClick = onUnionSendClick;
        _isUnionSendButtonColorful = isColorful;
        UnionDescription = OrDefault(description);
    }

    public void SetStyle(string txtTitle, string txtBtn, BtnColor btnColor)
    {
        TxtTitle = txtTitle;
        TxtBtn = txtBtn;
        BottomBtnColor = btnColor;
    }

    public void SetTopInsert(Template? template) => PrefTopInsert = template;

    public bool IsGlobalSendButtonActive() => _isGlobalSendButtonColorful?.Invoke() ?? true;

    public bool IsUnionSendButtonActive() => _isUnionSendButtonColorful?.Invoke() ?? true;

    public int GetShowFriendItemCount() => friendList.Count > 0 ? friendList.Count : recommendList.Count;

    public int GetSelectFriendCount() => friendList.Count;

    public int GetOnlineFriendCount() => friendList.Count(friend => friend.isOnline);

    /// <summary>Whether all friends begin ticked.</summary>
    public bool IsSelectAll() => true;

    private static string OrDefault(string? description) =>
        string.IsNullOrEmpty(description) ? Language.GetText("AskForHelp.Union.Description") : description;

    private static (bool, bool, int, bool, int) Likelihood(FriendData friend) =>
        (friend.isOnline, friend.IsType(FriendType.FBandTencent), friend.StarNum, friend.IsVip, -friend.Uid);
}
