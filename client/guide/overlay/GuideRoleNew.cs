namespace Tidewarden.Client;

/// <summary>A figure beside the dialog. It shows itself for the moods that its skeleton has.</summary>
public sealed class GuideRoleNew : Component
{
    private const string CastEvent = "ShiFa";

    [Bound] private Skeleton _spine = null!;
    [Bound] private Template? _skillEffectPrefab;

    public static string AnimationOf(DialogRoleState roleState) => roleState switch
    {
        DialogRoleState.OmarWeak => "Saman_weak",
        DialogRoleState.OmarAfraid => "Saman_afraid",
        DialogRoleState.OmarAngry => "Saman_angry",
        DialogRoleState.OmarHappy => "Saman_happy",
        DialogRoleState.OmarSkill => "Saman_skills",
        DialogRoleState.LunaNormal => "Namei_normal",
        DialogRoleState.LunaCry => "Namei_cry",
        DialogRoleState.LunaSturdy => "Namei_strong",
        DialogRoleState.LunaAngry => "Namei_angry",
        DialogRoleState.LunaHappy => "Namei_happy",
        _ => "Saman_spirit",
    };

    /// <summary>False when the mood is another figure's.</summary>
    public bool Show(DialogRoleState roleState)
    {
        string animation = AnimationOf(roleState);
        Node.SetActive(_spine.Has(animation));
        if (!Node.Active) return false;
        _spine.Play(animation, loop: true);
        _spine.Fired -= OnFired;
        if (roleState == DialogRoleState.OmarSkill) _spine.Fired += OnFired;
        Node.Get<Canvas>()?.Order = 0;
        return true;
    }

    private void OnFired(MotionEvent fired)
    {
        if (fired.Name == CastEvent) _skillEffectPrefab?.Instantiate();
    }
}
