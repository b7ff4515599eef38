namespace Tidewarden.Client;

/// <summary>
/// The stage, far above the world, on which the windows' pets stand: a camera for each, and one that draws a pet over the interface.
/// </summary>
public sealed class PetCameraController : Component
{
    private const float Height = 10000, Spacing = 30, DrawDistance = 11, CleanAfterSeconds = 60, GrowSeconds = 0.35f;

    private static PetCameraController? s_cameracontroller;

    private readonly Dictionary<int, PetShow> _dictPetShows = [];
    private readonly Listeners _listeners = new();
    private Camera? drawCam;
    private Template? cameraTemplate;

    public static PetCameraController Instance => s_cameracontroller =
        s_cameracontroller.Alive() ?? new Node(nameof(PetCameraController), PetMgr.Instance?.Root).Add<PetCameraController>();

    public Camera DrawCamera => drawCam ??= GameAssets.Load<Template>("Sync/Sync_Pet/draw")!.Instantiate<Camera>(Node);

    public bool IsUsing => drawCam is { Enabled: true } || _dictPetShows.Values.Any(show => show.IsUsing);

    /// <summary>A routine: the picture comes to show the pet, idling.</summary>
    public IEnumerator GetPetShow(CameraPicture picture, int id)
    {
        yield return InitPet(id).SetPetShow(picture, id);
        PlayMotion(id, MotionType.idle);
    }

    /// <summary>A routine: draws the pet over the windows, until <see cref="HideDraw"/>.</summary>
    /// <param name="angle">The field of view, in degrees.</param>
    /// <param name="from">The share of its size from which it grows.</param>
    public IEnumerator DrawPet(int id, Vector3 offset, float angle, float from = 1)
    {
        PetShow show = InitPet(id);
        yield return show.SetPetShow(id);
        show.ResetPetPost(isModel: true, offset);
        DrawCamera.Node.Position = show.Node.ToWorld(-DrawDistance * Vector3.UnitZ);
        Tween.StopAll(DrawCamera);
        float extent = MathF.Tan(float.DegreesToRadians(angle) / 2);
        Resize(from);
        if (from < 1) Tween.To(from, 1, GrowSeconds, Resize).Eased(Ease.OutBack).For(DrawCamera);
        OpenDraw();

        void Resize(float size) => DrawCamera.FieldOfView = float.RadiansToDegrees(2 * MathF.Atan(extent / size));
    }

    public void HideDraw() => drawCam?.Enabled = false;

    public void OpenDraw() => DrawCamera.Enabled = true;

    public void ResetCameraState()
    {
        foreach (PetShow show in _dictPetShows.Values) show.Hide();
    }

    public void PlayMotion(int id, MotionType type)
    {
        if (_dictPetShows.GetValueOrDefault(id)?.pet is not { Node.Active: true } pet) return;
        if (type == MotionType.idle) pet.PlayIdleMotion();
        else if (type == MotionType.happy) pet.PlayHappyMotion();
        else if (type == MotionType.swim) pet.PlaySwimMotion();
        else if (type == MotionType.special) pet.PlaySpecialMotion();
    }

    /// <summary>A routine: frees the models once no camera is in use.</summary>
    public IEnumerator Clean()
    {
        while (IsUsing) yield return Wait.Seconds(CleanAfterSeconds);
        ResetCameraState();
        foreach (PetShow show in _dictPetShows.Values) show.Clean();
    }

    protected override void Awake()
    {
        Node.Position = Height * Vector3.UnitY;
        _listeners.On(EventNames.Logout, () => Node.Destroy());
    }

    protected override void OnDestroy() => _listeners.Clear();

    private PetShow InitPet(int id)
    {
        if (_dictPetShows.TryGetValue(id, out PetShow? show)) return show;
        cameraTemplate ??= GameAssets.Load<Template>("Sync/Sync_Pet/PetCamera")!;
        show = cameraTemplate.Instantiate<PetShow>(Node);
        show.Node.Name = $"PetCamera{_dictPetShows.Count}";
        show.Node.LocalPosition = Spacing * _dictPetShows.Count * Vector3.UnitX;
        return _dictPetShows[id] = show;
    }
}
