namespace Tidewarden.Client;

/// <summary>A line that pops up to say why there is no shot.</summary>
public sealed class AttackCannotText : Component
{
    private const float StartScale = 0.5f, Seconds = 0.5f;

    public void SetActive(bool show)
    {
        Node.SetActive(show);
        if (!show) return;
        Node.LocalScale = new Vector3(StartScale);
        Node.ScaleTo(1, Seconds).Eased(Ease.OutBack);
    }
}
