namespace Tidewarden.Client;

/// <summary>
/// One drum of digits. Its animator pulls the strip down by one digit and says so, and the strip jumps back with every digit one
/// higher.
/// </summary>
public sealed class UIDiamondMakerNum : Component
{
    private const string Change = "change", Halt = "stop";
    private const float LongestDelay = 0.5f, SlowestSpeed = 0.9f, FastestSpeed = 1.1f, RestY = -75.18f;

    [Bound] private Text _num0 = null!;
    [Bound] private Text _numCur = null!;
    [Bound] private Text _num2 = null!;
    [Bound] private Text _num3 = null!;

    private Animator _anim = null!;
    private Routine? _start;
    private bool _isStop;

    public int Num
    {
        get => int.TryParse(_numCur.Value, out int digit) ? digit : 0;
        set
        {
            _num0.Value = $"{(value + 1) % 10}";
            _numCur.Value = $"{value % 10}";
            _num2.Value = $"{(value + 9) % 10}";
            _num3.Value = $"{(value + 8) % 10}";
        }
    }

    public void Init()
    {
        Num = 0;
        Node.Rect!.AnchoredPosition = new Vector2(0, RestY);
    }

    public void Roll()
    {
        _isStop = false;
        _start = Run(StartSoon());
    }

    // A quick refusal may come before the drum has begun to turn.
    public void Stop(int num)
    {
        _start?.Stop();
        _anim.Speed = 1;
        _anim.SetTrigger(Halt);
        Num = num;
        _isStop = true;
    }

    /// <summary>Called by the animation whenever a digit has passed.</summary>
    public void ChangeNumber()
    {
        if (!_isStop) Num++;
    }

    protected override void Awake() => _anim = Node.Require<Animator>();

    private IEnumerator StartSoon()
    {
        yield return Wait.Seconds(Chance.Show.Range(0, LongestDelay));
        _anim.Speed = Chance.Show.Range(SlowestSpeed, FastestSpeed);
        _anim.ResetTrigger(Halt);
        _anim.SetTrigger(Change);
    }
}
