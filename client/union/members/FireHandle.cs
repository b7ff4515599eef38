namespace Tidewarden.Client;

/// <summary>Puts a member out of the union.</summary>
public sealed class FireHandle(HandleData data) : UnionHandleBase(data)
{
    private static int Limit => Union.IsMemberType(UnionMemberType.Deputy) ? UnionDefine.DeptyFireNum : UnionDefine.ElderFireNum;

    public override void SetSelfInfo()
    {
        _desc = Language.GetText("UI.union.handle.fire", Name(6));
        _tittle = Language.GetText("UI.union.handle.fireTittle");
        _topTips = Language.GetText("UI.union.handle.fireSucc");
        if (UnionManager.Instance.ShowHandleTips)
            _tips = Language.GetText("UI.union.handle.fireTips", Union.SelfData.PositionName(), $"{Union.MyData.Kicking}/{Limit}");
    }

    public override void SetSysInfo()
    {
        _desc = Language.GetText("UI.union.jobchange.kicking", Data.UnionName);
        _msg = Language.GetText("ui.union.handle.fireSys", Name(5));
        SetTime();
    }

    public override void SysProcessData()
    {
        if (!IsMySelf)
        {
            EventCenter.Invoke(EventNames.UnionMemberExit, Data.UId);
            return;
        }

        EventCenter.Invoke(EventNames.UnionQuit);
    }

    public override void SelfFinishHandle(Action? callback)
    {
        if (Union.MyData.Kicking >= Limit && !Union.IsMemberType(UnionMemberType.Chief))
        {
            TopTip.Show(Language.GetText("ui.union.handle.noFireNum"));
            return;
        }

        base.SelfFinishHandle(callback);
        UnionRequest.UnionKickingRequest(Data.UId, Union.UnionId, OnReply);
    }

    public override void OnRefreshInfoCallBack(JsonObject reply)
    {
        JsonNode? result = reply.GetJson("data");
        Union.MyData.Kicking = result.GetInt("kickCount", Union.MyData.Kicking);
        EventCenter.Invoke(EventNames.UnionMemberExit, result.GetInt("fuid"));
        base.OnRefreshInfoCallBack(reply);
    }

    public override void SysFinishHandle(Action? callback)
    {
        base.SysFinishHandle(callback);
        EventCenter.Invoke(EventNames.CloseUnion);
    }
}
