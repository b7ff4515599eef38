namespace Tidewarden.Client;

/// <summary>A glint on the brass that flashes up now and then, and fades within a second.</summary>
public sealed class UISingleRechargeSpark : Component
{
    private Image _img = null!;
    private float _time;

    protected override void Awake() => _img = Node.Require<Image>();

    protected override void OnEnable()
    {
        _time = Chance.Show.Range(1f, 5f);
        _img.Alpha = 0;
    }

    protected override void Update()
    {
        _time -= Time.Delta;
        if (_time <= 0) _time = Chance.Show.Range(2.5f, 5f);
        else _img.Color = Color.White with { A = _time >= 1 ? 0 : MathF.Sin(_time * MathF.PI / 2) };
    }
}
