namespace Tidewarden.Client;

/// <summary>
/// Lets a camera's picture slide with its page of the navigation. The camera draws only the slice of the screen that the page still
/// has, which moves the picture half the way, and turns aside for the other half.
/// </summary>
public sealed class CameraOffseter : Component
{
    private const int PageSteps = 4;

    /// <summary>The navigation's progress at which this camera's page fills the screen.</summary>
    [Bound] private float _showPos;

    private readonly Listeners _listeners = new();
    private NavigationMgr? _followed;
    private bool _isResting;
    private float _rotateMax, _distanceValid, _distanceValidMin, _distanceValidMax;

    // The game camera above asks for a refresh before this has woken up.
    private Camera Cam => field ??= Node.Require<Camera>();

    /// <summary>Switches the camera on and gives it its slice, or off if its page is out of sight.</summary>
    public void ForceRefresh()
    {
        _isResting = false;
        OnProgress(NavigationMgr.Instance?.CurrentTotalProgress ?? 0);
    }

    /// <summary>Switches the camera off until the next refresh, wherever the pages go meanwhile.</summary>
    public void Rest()
    {
        _isResting = true;
        Cam.Enabled = false;
    }

    protected override void Awake()
    {
        Cam.Viewport = default;
        _listeners.On<CameraStatus>(EventNames.CameraStatus, OnCameraStatus);
        _listeners.Once(EventNames.GameStart, OnGameStart);
        _listeners.Once(EventNames.Logout, StopFollowing);
    }

    protected override void OnDestroy()
    {
        _listeners.Clear();
        StopFollowing();
    }

    private void OnGameStart()
    {
        InitRect();
        _followed = NavigationMgr.Instance;
        _followed.OnProgressValueChanged += OnProgress;
        OnProgress(_followed.CurrentTotalProgress);
    }

    private void StopFollowing()
    {
        _followed?.OnProgressValueChanged -= OnProgress;
        _followed = null;
    }

    private void InitRect()
    {
        Vector2 page = Global.Canvas?.Content.Rect.Size ?? Screen.Size;
        Cam.Viewport = new Box(0, 0, 1, 1);
        _rotateMax = Cam.FieldOfView / page.Y * (page.X + 60) / 2;
        _distanceValid = page.X / (page.X + 30);
        _distanceValidMin = (1 - _distanceValid) / 2;
        _distanceValidMax = 1 - _distanceValidMin;
    }

    private void OnCameraStatus(CameraStatus status)
    {
        if (status is CameraStatus.Seal or CameraStatus.Skin || Global.Camera?.IsAlmostPlayOrIsland == true)
            ForceRefresh();
        else Cam.Enabled = false;
    }

    private void OnProgress(float progress)
    {
        if (_isResting) return;
        float distance = (progress - _showPos) * PageSteps, away = Math.Abs(distance);
        Cam.Enabled = away < 1;

        // Until the game starts the loading screen covers all, and needs the time that drawing would take.
        if (away >= 1 || _distanceValid == 0) return;
        if (_distanceValidMin < away && away <= _distanceValidMax)
        {
            float gone = (away - _distanceValidMin) / _distanceValid;
            Cam.Viewport = new Box(distance < 0 ? gone : 0, 0, 1 - gone, 1);
        }
        else
        {
            Cam.Viewport = new Box(MathF.Round(-distance), 0, 1 - MathF.Round(away), 1);
        }

        Node.LocalEuler = new Vector3(0, _rotateMax * distance, 0);
    }
}
