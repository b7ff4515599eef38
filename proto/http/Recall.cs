namespace Tidewarden.Wire;

/// <summary>
/// A request sent again with this header is a question: what has become of it? It gets the answer that the server has kept. One that has
/// not been carried out gets <see cref="NeverCarriedOut"/>, and is not carried out any more either, should it still arrive.
/// </summary>
public static class Recall
{
    public const string Header = "Zalt-Recall";

    /// <summary>The status in place of an answer.</summary>
    public const int NeverCarriedOut = 410;
}
