namespace Tidewarden.Client;

/// <summary>Draws the chart's meridians: copies of one piece, a few in each frame.</summary>
public sealed class UIMapAerialViewNewBg : Component
{
    public const int Vdraw = 3;

    private const int PieceHeight = 100;

    [Bound] private Rect _verLineContainer = null!;
    [Bound] private Template _verticalLine = null!;

    protected override void Start() => Run(Draw());

    private IEnumerator Draw()
    {
        int count = (int)(_verLineContainer.Height / PieceHeight);
        for (int n = 1; n <= count; n++)
        {
            _verticalLine.Instantiate(_verLineContainer.Node).LocalPosition = new Vector3(0, PieceHeight * n, 0);
            if (n % Vdraw == 0) yield return null;
        }
    }
}
