namespace Tidewarden.Client;

/// <summary>What a guide can wait for.</summary>
public enum GuideEvent
{
    WheelRotating, WheelPlaying, AttackTabChanged, AttackTabChanging, AttackSelectShow, AttackSelectHide, SkipGuide, AttackInvite,
    MainTaskRewadFinish, MainMenuShow, UISkillSelectorShow, UIPetShow, UIMenuActive, UIMapShipUpgradeShow, EnterDungeonBattle,
    UIInformAcitve, StealSelectShow,
}
