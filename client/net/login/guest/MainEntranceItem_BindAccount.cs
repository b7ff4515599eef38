namespace Tidewarden.Client;

/// <summary>A guest's way to an account on the main screen. It waves every two seconds.</summary>
public sealed class MainEntranceItem_BindAccount : MainEntranceItem
{
    public const string AnimName = "TiShi";
    public const string AnimName_Normal = "Normal";

    [Bound] private Animator _animator = null!;
    [Bound] private Button _button = null!;

    protected override void OnItemAwake() => _button.Clicked += OnClick;

    protected override void OnItemEnable() => Run(DrawAttention());

    private IEnumerator DrawAttention()
    {
        while (true)
        {
            _animator.Play(AnimName);
            yield return Wait.Seconds(2);
            _animator.Play(AnimName_Normal);
        }
    }
}
