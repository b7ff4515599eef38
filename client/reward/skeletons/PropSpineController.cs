namespace Tidewarden.Client;

/// <summary>Shows one of the figures in "Common_Reward/" on its node.</summary>
public sealed class PropSpineController : Component
{
    /// <summary>Plays whenever the node is switched on.</summary>
    [Bound] public string spineNameOnTemplate = "";

    public void Play(string spineName)
    {
        if (spineName != "") Run(DynamicSpine.PlayCommonRewardSpine(Node, spineName));
    }

    protected override void OnEnable() => Play(spineNameOnTemplate);
}
