namespace Tidewarden.Client;

/// <summary>Names under which a feature may keep the targets of its <see cref="GuideClick"/>. None does today.</summary>
public static class GuideClickKeys
{
    public const string Wheel = nameof(Wheel);
    public const string BuildButton = nameof(BuildButton);
    public const string BuyBuilding = nameof(BuyBuilding);
    public const string RevengeTab = nameof(RevengeTab);
    public const string AttackFriendsTab = nameof(AttackFriendsTab);
    public const string RevengeButton = nameof(RevengeButton);
    public const string AttackSelect = nameof(AttackSelect);
    public const string ConfirmButton = nameof(ConfirmButton);
    public const string FreeEnergyButton = nameof(FreeEnergyButton);
    public const string InviteFriendButton = nameof(InviteFriendButton);
    public const string RepairButton = nameof(RepairButton);
    public const string HandbookOpenBtn = nameof(HandbookOpenBtn);
    public const string HandbookRewadBtn = nameof(HandbookRewadBtn);
    public const string TaskButton = nameof(TaskButton);
    public const string MainTaskRewardBtn = nameof(MainTaskRewardBtn);
    public const string MainMenuBtn = nameof(MainMenuBtn);
    public const string MainMenuFriendBtn = nameof(MainMenuFriendBtn);
    public const string SendEnergyBtn = nameof(SendEnergyBtn);
    public const string ActivityUnlockBtn = nameof(ActivityUnlockBtn);
    public const string SelectSharkSkill = nameof(SelectSharkSkill);
    public const string PetButton = nameof(PetButton);
    public const string PetCarryArea = nameof(PetCarryArea);
    public const string PetClickPet = nameof(PetClickPet);
    public const string PetCard = nameof(PetCard);
    public const string PetEngery = nameof(PetEngery);
    public const string PetLeveUp = nameof(PetLeveUp);
    public const string PetFirstClose = nameof(PetFirstClose);
    public const string PetSecondClose = nameof(PetSecondClose);
    public const string UnionButton = nameof(UnionButton);
    public const string UIInformConfirmButton = nameof(UIInformConfirmButton);
}
