namespace Tidewarden.Client;

public sealed class CamParamAttackPrepare : CamParam
{
    public CamParamAttackPrepare() : base(CameraStatus.AttackPrepare)
    {
        ResetTrigger = ["attack"];
        AnimPre = new(GameCamera.Wheel, "attackPrepare");
        PlayCloud = true;
        AnimAfter = new(GameCamera.Dynamic, "attackPrepare");
    }
}

public sealed class CamParamAttackTarget : CamParam
{
    public CamParamAttackTarget() : base(CameraStatus.AttackTarget) => AnimAfter = new(GameCamera.Dynamic, "attack");
}

public sealed class CamParamStealPrepare : CamParam
{
    public CamParamStealPrepare() : base(CameraStatus.StealPrepare)
    {
        ResetTrigger = ["steal"];
        AnimPre = new(GameCamera.Wheel, "attackPrepare");
        PlayCloud = true;
        AnimAfter = new(GameCamera.Dynamic, "stealPrepare");
    }
}

public sealed class CamParamStealTarget : CamParam
{
    public CamParamStealTarget(int stealIndex) : base(CameraStatus.StealTarget) => AnimAfter = new AnimParamSteal(stealIndex);

    public sealed class AnimParamSteal(int stealIndex) : AnimHandler(GameCamera.Dynamic, "steal")
    {
        public override IEnumerator Play(IReadOnlyList<Animator> animators)
        {
            animators[HandleIndex].SetInt("stealIndex", stealIndex);
            return base.Play(animators);
        }
    }
}

public sealed class CamParamHelp : CamParam
{
    public CamParamHelp() : base(CameraStatus.Help)
    {
        PlayCloud = true;
        AnimAfter = new(GameCamera.Dynamic, "help");
    }
}

public sealed class CamParamSavingPot : CamParam
{
    public CamParamSavingPot() : base(CameraStatus.SavingPot)
    {
        PlayLeaf = true;
        AnimAfter = new(GameCamera.Dynamic, "savingPot");
    }
}

public sealed class CamParamCheckIsland : CamParam
{
    public CamParamCheckIsland() : base(CameraStatus.CheckIsland)
    {
        PlayLeaf = true;
        AnimAfter = new(GameCamera.Dynamic, "checkIsland");
    }
}
