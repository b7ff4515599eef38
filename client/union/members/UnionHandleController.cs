namespace Tidewarden.Client;

/// <summary>Makes the action for a kind; null for a kind that is none.</summary>
public sealed class UnionHandleProxy : PlainSingleton<UnionHandleProxy>
{
    public UnionHandleBase? CreateUnionHandleMemberData(UnionHandleType kind, UnionMemberData? member)
    {
        var data = new HandleData { HandleType = kind };
        data.PareMemberData(member);
        return CreateUnionHandle(data);
    }

    public UnionHandleBase? CreateUnionHandleJson(JsonNode? push)
    {
        var data = new HandleData();
        data.PareJsonData(push);
        return CreateUnionHandle(data);
    }

    public UnionHandleBase? CreateUnionHandle(HandleData data) => data.HandleType switch
    {
        UnionHandleType.Post => new PostHandle(data),
        UnionHandleType.Demation => new DemationHandle(data),
        UnionHandleType.Fire => new FireHandle(data),
        UnionHandleType.Transfer => new TransferHandle(data),
        UnionHandleType.Exit => new ExitHandle(data),
        UnionHandleType.Join => new JoinHandle(data),
        _ => null,
    };
}

/// <summary>An action as the confirmation window shows it.</summary>
public abstract class HandleInfoBase(HandleSourceType source, UnionHandleBase handle)
{
    public HandleSourceType SourceType => source;

    public bool IsMySelf => handle.IsMySelf;

    public UnionHandleType HandleType => handle.HandleType;

    public bool IsSelfExit => HandleType == UnionHandleType.Exit && IsMySelf;

    protected UnionHandleBase Handle => handle;

    public string GetDesc() => handle.GetDesc();

    public string GetTips() => handle.GetTips();

    public string GetTime() => handle.GetTime();

    public string GetMsg() => handle.GetMsg();

    public string GetTittle() => handle.GetTittle();

    public virtual void ProcessData()
    {
    }

    public virtual void FinishHandle(Action? callback)
    {
    }

    public virtual void ShowTopTips()
    {
    }
}

/// <summary>What the player wants to do.</summary>
public sealed class UnionSelfHandleInfo : HandleInfoBase
{
    public UnionSelfHandleInfo(UnionHandleType kind, UnionMemberData? member) : base(HandleSourceType.Self, HandleOf(kind, member)) =>
        Handle.SetSelfInfo();

    public override void FinishHandle(Action? callback) => Handle.SelfFinishHandle(callback);

    public override void ShowTopTips()
    {
        if (Handle.GetTopTips() is { Length: > 0 } text) TopTip.Show(text);
    }

    private static UnionHandleBase HandleOf(UnionHandleType kind, UnionMemberData? member) =>
        UnionHandleProxy.Instance.CreateUnionHandleMemberData(kind, member) ?? throw new ArgumentException($"{kind} is no action.");
}

/// <summary>What the server has told of.</summary>
public sealed class UnionSysHandleInfo : HandleInfoBase
{
    public UnionSysHandleInfo(UnionHandleBase handle) : base(HandleSourceType.System, handle) => handle.SetSysInfo();

    public override void ProcessData() => Handle.SysProcessData();

    public override void FinishHandle(Action? callback) => Handle.SysFinishHandle(callback);
}

/// <summary>Shows one action at a time for the player's answer.</summary>
public sealed class UnionHandleController
{
    public HandleInfoBase? InfoBase { get; private set; }

    /// <summary>The player has handed the union over, and so knows of their own new position before the server tells of it.</summary>
    public bool IsHandingOver { get; set; }

    /// <param name="member">Null for leaving.</param>
    public void AddSelf(UnionHandleType kind, UnionMemberData? member) => Show(new UnionSelfHandleInfo(kind, member));

    public void AddSystem(UnionSysHandleInfo info) => Show(info);

    private void Show(HandleInfoBase info)
    {
        InfoBase = info;
        UIManager.Open(WinID.UnionMemberHandlePanel, info);
    }
}
