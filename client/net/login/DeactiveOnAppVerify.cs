namespace Tidewarden.Client;

/// <summary>Put on whatever offers sharing: guests and a store's reviewers do not see it.</summary>
public sealed class DeactiveOnAppVerify : Component
{
    protected override void Start()
    {
        if (Global.IsHideShareEntry) Node.SetActive(false);
    }
}
