namespace Tidewarden.Client;

/// <summary>The toast that tells what a recruit has earned. A later one takes its place.</summary>
public sealed class RecruitmentTip : Component
{
    [Bound] private HeadImage _head = null!;
    [Bound] private Text _desc = null!, _earnings = null!;

    private int _shown;

    public void Init(string headUrl, string recruitDesc, string earningsStr)
    {
        _head.SetHead(headUrl);
        _desc.Value = recruitDesc;
        _earnings.Value = earningsStr;
    }

    /// <summary>A routine.</summary>
    public IEnumerator Show(float seconds)
    {
        int number = ++_shown;
        Node.SetActive(false); // so that its entry animation plays again
        Node.SetActive(true);

        // It is read no faster while game time hurries.
        for (float shown = 0; shown < seconds; shown += Time.UnscaledDelta) yield return null;
        if (number == _shown) Node.Alive()?.SetActive(false);
    }
}
