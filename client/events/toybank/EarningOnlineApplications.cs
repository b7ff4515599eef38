using System.Globalization;
using pb;

namespace Tidewarden.Client;

/// <summary>The player's applications, as the log lists them, and which of them were shared.</summary>
internal sealed class EarningOnlineApplications
{
    private const char Separator = '|';

    private readonly List<int> _listShared = [];

    // Replaced, never emptied: an open log may still show the list that it was given.
    private List<EarningOnlineApplyData> _listApply = [];

    /// <summary>A payment can be shared.</summary>
    public bool HasShareNotice => _listApply.Exists(static application => application.CanShare);

    /// <summary>The bank is looking at one.</summary>
    public bool IsAnyWaiting => _listApply.Exists(static application => application.AuditStatus == EarningOnlineAuditStatus.Init);

    /// <summary>Refused ones come first, then those that wait, then payments to share.</summary>
    public static int SortApplyList(EarningOnlineApplyData a, EarningOnlineApplyData b) => WeightOf(b).CompareTo(WeightOf(a));

    public void Get(Action<List<EarningOnlineApplyData>?> callback)
    {
        ReadShareRecord();
        if (_listApply.Count > 0)
        {
            callback(_listApply);
            return;
        }

        HTTP.SubmitProto(CMD.ActionEarningOnlineApplyListReq, new EarningOnlineApplyListRpcReq(), (_, reply) =>
        {
            if (reply is not EarningOnlineApplyListRpcRsp { Head.Code: 0 } list)
            {
                callback(null);
                return;
            }

            _listApply = [.. list.List.Select(entry => new EarningOnlineApplyData(entry, _listShared.Contains(entry.ApplyID)))];
            _listApply.Sort(SortApplyList);
            callback(_listApply);
        }, processErrorCodeByDefault: false);
    }

    public EarningOnlineApplyData? Find(int id) => _listApply.Find(application => application.ApplyID == id);

    public void Forget() => _listApply = [];

    public void ReadShareRecord()
    {
        if (_listShared.Count > 0) return;
        foreach (string piece in UserPrefs.GetString(PrefsKeys.EarningOnlineShare).Split(Separator))
        {
            if (int.TryParse(piece, CultureInfo.InvariantCulture, out int id)) _listShared.Add(id);
        }
    }

    /// <summary>False unless it is a payment that was not shared yet. Ids that are no longer listed are dropped.</summary>
    public bool TryRecordShare(EarningOnlineApplyData application)
    {
        if (!application.CanShare) return false;
        application.CanShare = false;
        _listShared.Add(application.ApplyID);
        int[] listed = [.. _listApply.Select(known => known.ApplyID).Where(_listShared.Contains)];
        _listShared.Clear();
        _listShared.AddRange(listed);
        _listApply.Sort(SortApplyList);
        UserPrefs.SetString(PrefsKeys.EarningOnlineShare, string.Join(Separator, listed));
        return true;
    }

    private static int WeightOf(EarningOnlineApplyData application) => application.AuditStatus switch
    {
        EarningOnlineAuditStatus.Failed => 3,
        EarningOnlineAuditStatus.Init => 2,
        EarningOnlineAuditStatus.Success => application.CanShare ? 1 : 0,
        EarningOnlineAuditStatus.Again => 0,
        _ => -1,
    };
}
