namespace Tidewarden.Client;

/// <summary>A bubble that rises and fades, and then goes back to its pool.</summary>
public sealed class UIPetBubble : Component
{
    private const float FadePerSecond = 0.4f, SpreadPoints = 100;

    private Image img = null!;
    private ObjectPool? pool;
    private Vector2 speed;

    public Vector2 anchor { get => Rect.AnchoredPosition; set => Rect.AnchoredPosition = value; }

    public void Init(ObjectPool owner, Rect rect, Node parent)
    {
        Chance chance = Chance.Show;
        pool = owner;
        Node.SetParent(parent);
        Node.LocalScale = new Vector3(chance.Range(0.1f, 0.5f));
        speed = new Vector2(chance.Range(-15f, 15f), chance.Range(70f, 90f));
        img.Color = Color.White.WithAlpha(chance.Range(0.8f, 1f));
        img.Shade = UIPetMgr.Instance.IsCarryMasking ? UIPetSpirit.Dark : Color.White;
        Node.Position = rect.Node.Position;
        float angle = chance.Range(0f, MathF.Tau);
        float distance = SpreadPoints * MathF.Sqrt(chance.Value);
        anchor += distance * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
    }

    protected override void Awake() => img = Node.Require<Image>();

    protected override void Update()
    {
        anchor += speed * Time.Delta;
        img.Alpha -= FadePerSecond * Time.Delta;
        if (img.Alpha <= 0) pool?.Recycle(Node);
    }
}
