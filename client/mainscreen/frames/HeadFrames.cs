using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>The frames as the server lists them, and which of them the player has gained and not looked at yet.</summary>
internal sealed class HeadFrames
{
    private readonly Dictionary<int, HeadFrameData> _headFrameDataDict = [];
    private readonly List<int> _newHeadFrameIdList = [];

    public bool HasRedPoint
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            EventCenter.Invoke(EventNames.UpdateNoticeNum);
        }
    }

    public HeadFrameData? Find(int id) => _headFrameDataDict.GetValueOrDefault(id);

    public List<HeadFrameData> Listed() => [.. _headFrameDataDict.Values.Where(frame => frame.IsOnline).OrderBy(frame => (frame.IsLocked, frame.Id))];

    public bool IsNew(int id) => _newHeadFrameIdList.Contains(id);

    public void Gain(int id)
    {
        HeadFrameData frame = UserCardMgr.GetHeadFrameData(id);
        frame.RefreshState(AvatarFrameStat.Owned);
        if (frame.IsLocked || IsNew(id)) return;
        _newHeadFrameIdList.Add(id);
        StoreNewIds();
        HasRedPoint = true;
    }

    public void MarkSeen(int id)
    {
        _newHeadFrameIdList.Remove(id);
        StoreNewIds();
    }

    public void FollowSubscription()
    {
        if (Find(PlayerBaseData.DefaultVipHeadFrameId) is { } frame)
            frame.RefreshState(frame.IsUsing ? AvatarFrameStat.Using : AvatarFrameStat.Owned);
    }

    public IEnumerator Request()
    {
        HTTPOperation request = HTTP.SubmitProto(CMD.AvatarFrameListReq, new AvatarFrameListReq(), processErrorCodeByDefault: false);
        yield return request;
        if (request.GetProtoData() is not AvatarFrameListRsp { Head.Code: 0 } reply) yield break;
        foreach (AvatarFrameConfigItem item in reply.Config)
            _headFrameDataDict[(int)item.AvatarID] = new HeadFrameData(item);
        foreach (string piece in UserPrefs.GetString(UserPrefsKeys.NewHeadFrameIds).Split('|'))
        {
            if (int.TryParse(piece, CultureInfo.InvariantCulture, out int id) && !IsNew(id) && Find(id) is { IsLocked: false })
                _newHeadFrameIdList.Add(id);
        }

        HasRedPoint = _newHeadFrameIdList.Count > 0;
    }

    public IEnumerator Wear(int id, Action<bool>? callback)
    {
        var message = new UserInfoModifyReq { Type = UserInfoModifyType.UserInfoModifyAvatar, NewFrame = id };
        HTTPOperation request = HTTP.SubmitProto(CMD.UserInfoModifyReq, message);
        using (Hold.Loading()) yield return request;
        bool success = request.GetProtoData() is UserInfoModifyRsp { Head.Code: 0 };
        if (success)
        {
            Find(Global.userData.BaseData.HeadFrameId)?.RefreshState(AvatarFrameStat.Owned);
            Find(id)?.RefreshState(AvatarFrameStat.Using);
            MarkSeen(id);
            HasRedPoint &= _newHeadFrameIdList.Count > 0;
            TopTip.Show(Language.GetText("UserInfo.HeadFrame.EditTips.ModifySuccess"));
        }

        callback?.Invoke(success);
    }

    private void StoreNewIds() => UserPrefs.SetString(UserPrefsKeys.NewHeadFrameIds, string.Join('|', _newHeadFrameIdList));
}
