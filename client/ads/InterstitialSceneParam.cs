namespace Tidewarden.Client;

/// <summary>Checks one kind of condition.</summary>
public class InterstitialSceneParam
{
    public virtual bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info) => true;

    protected bool IsInRange(InterstitialCondition condition, long value) => condition.Param1 <= Logged(value) && value < condition.Param2;

    protected long Logged(long value)
    {
        if (Debug.enabled) Debug.Log($"{GetType().Name}: {value}");
        return value;
    }
}

public sealed class InterstitialSceneParam_WeekPayment : InterstitialSceneParam
{
    public override bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info) => IsInRange(condition, info.WeekPayment);
}

public sealed class InterstitialSceneParam_RegistDate : InterstitialSceneParam
{
    public override bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info) => IsInRange(condition, info.RegistDate);
}

public sealed class InterstitialSceneParam_VideoTimes : InterstitialSceneParam
{
    public override bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info) => IsInRange(condition, info.VideoTimes);
}

/// <summary>The time since the login, by the device's clock.</summary>
public sealed class InterstitialSceneParam_LoginTime : InterstitialSceneParam
{
    public override bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info) =>
        IsInRange(condition, InterstitialAdMgr.Instance.GetLoginTime());
}

/// <summary>Holds outside the range: somebody who has just paid is left in peace. 0 and 0 mean those who have never paid.</summary>
public sealed class InterstitialSceneParam_LastPayDays : InterstitialSceneParam
{
    public override bool CheckAvaliable(InterstitialCondition condition, InterstitialInfo info)
    {
        long days = Logged(info.LastPayDays);
        return condition is { Param1: 0, Param2: 0 } ? days < 0 : days < condition.Param1 || days >= condition.Param2;
    }
}
