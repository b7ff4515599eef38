namespace Tidewarden.Client;

/// <summary>One pet's button in the skill selector.</summary>
public sealed class UISkillPet : Component
{
    [Bound] private Button btn = null!;
    [Bound] private Image _icon = null!;
    [Bound] private Node _lock = null!;
    [Bound] private Node _readyEffect = null!;

    private Action<int>? _callback;

    public int Id { get; private set; }

    public void SetPet(int id, Action<int> onClick)
    {
        (Id, _callback, _icon.Sprite) = (id, onClick, PetAndPropSpriteAssets.GetSprite((ConfirmMsgType)id));
        UpdateStatus();
    }

    public void UpdateStatus()
    {
        PetData pet = PetMgr.Instance.GetData(Id);
        _icon.Grey = !pet.IsOwn;
        _lock.SetActive(!pet.IsOwn);
        _readyEffect.SetActive(pet.CanUseSkill);
    }

    protected override void Awake() => btn.Clicked += () => _callback?.Invoke(Id);
}
