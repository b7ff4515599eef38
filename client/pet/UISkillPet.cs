namespace Tidewarden.Client;

/// <summary>One pet's button in the skill selector.</summary>
public sealed class UISkillPet : Component
{
    private static readonly Color Unowned = new(0.6f, 0.6f, 0.6f, 1);

    [Bound] private Button btn = null!;
    [Bound] private Image _bg = null!;
    [Bound] private Image _icon = null!;
    [Bound] private Node _lock = null!;
    [Bound] private Node _effect = null!;

    private Action<int>? _callback;

    public int Id { get; private set; }

    public void SetPet(int id, Action<int> onClick)
    {
        Id = id;
        _callback = onClick;
        _icon.Sprite = PetAndPropSpriteAssets.GetSprite((ConfirmMsgType)id);
        UpdateStatus();
    }

    public void UpdateStatus()
    {
        PetData pet = PetMgr.Instance.GetData(Id);
        _icon.Color = _bg.Color = pet.IsOwn ? Color.White : Unowned;
        _lock.SetActive(!pet.IsOwn);
        _effect.SetActive(pet.CanUseSkill);
    }

    protected override void Awake() => btn.Clicked += () => _callback?.Invoke(Id);
}
