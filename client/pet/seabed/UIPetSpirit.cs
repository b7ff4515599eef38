namespace Tidewarden.Client;

/// <summary>A small glowing creature that drifts up behind the pets.</summary>
public sealed class UIPetSpirit : Component
{
    internal static readonly Color Dark = new(0.2f, 0.2f, 0.2f, 1);

    private const float Beyond = 50;

    private Skeleton spirit = null!;
    private float speed;

    public bool active => Node.Active;

    public Vector2 anchor { get => Rect.AnchoredPosition; set => Rect.AnchoredPosition = value; }

    private Rect Water => Node.Parent!.Rect!;

    public void Show()
    {
        Chance chance = Chance.Show;
        speed = chance.Range(20f, 50f);
        Node.LocalScale = new Vector3(chance.Range(0.2f, 0.4f));
        anchor = new Vector2(chance.Range(Beyond, Water.Width - Beyond), -Beyond);
        Node.SetActive(true);
        spirit.Color = Color.White.WithAlpha(chance.Range(0.5f, 1f));
        Node.Require<Graphic>().Shade = UIPetMgr.Instance.IsCarryMasking ? Dark : Color.White;
    }

    protected override void Awake() => spirit = Node.Require<Skeleton>();

    protected override void Update()
    {
        anchor += new Vector2(0, speed * Time.Delta);
        if (anchor.Y > Water.Height + Beyond) Node.SetActive(false);
    }
}
