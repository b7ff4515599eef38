namespace Tidewarden.Client;

/// <summary>In a round's selector: refreshes a pet that is too tired to help.</summary>
public sealed class SceneSubsidyEntrance_RecoverPetEnergy : SceneSubsidyEntrance
{
    protected override bool IsActive() => UISkillSelector.SelectorEnabled && SceneSubsidyMgr.Instance.IsTriggerAble(SceneSubsidyType.RecoverPetEnergy)
        && Global.Camera?.Status switch
        {
            CameraStatus.AttackPrepare => !PetMgr.Instance.IsAllOwnPetCanUseSkill(PetUseScene.attack),
            CameraStatus.StealPrepare => !PetMgr.Instance.IsAllOwnPetCanUseSkill(PetUseScene.steal),
            _ => false,
        };

    protected override void OnClick()
    {
        if (IsActive())
            SceneSubsidyMgr.Instance.Trigger(
                SceneSubsidyType.RecoverPetEnergy, null, isAuto: false, Global.Camera!.Status == CameraStatus.AttackPrepare ? "fire" : "steal");
    }
}
