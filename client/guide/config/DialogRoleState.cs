namespace Tidewarden.Client;

/// <summary>Who speaks in a guide's dialog, and in which mood. Omar is the owl, Luna the fox.</summary>
public enum DialogRoleState
{
    None = 0, OmarWeak = 1, OmarPowerful = 2, OmarAfraid = 3, OmarAngry = 4, OmarHappy = 5, OmarSkill = 6,
    LunaNormal = 11, LunaCry = 12, LunaSturdy = 13, LunaAngry = 14, LunaHappy = 15,
}
