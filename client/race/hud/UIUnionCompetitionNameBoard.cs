namespace Tidewarden.Client;

/// <summary>One name.</summary>
public sealed class UIUnionCompetitionNameBoard : Component
{
    private const int ShortLength = 4;

    /// <summary>In points: what two names need, and how far one moves in a second.</summary>
    private const float Height = 25, Gap = 6, ClimbSpeed = 110;

    [Bound] private Text _textNameOthers = null!, _textMyTeam = null!;

    private Node? _targeTransform;
    private Camera? _targetCamera;
    private UnionCompetitionSceneShip? _shipItem;
    private bool _needShorten;

    /// <summary>Where the ship lies; how far above that the name is to be, and how far it is now.</summary>
    private Vector3 _place;
    private float _level, _climbed;
    private bool _isNew;

    public bool IsMyTeam => _shipItem?.IsMyTeam() == true;

    private float Width => (IsMyTeam ? _textMyTeam : _textNameOthers).PreferredWidth;

    public void FollowTarget(UnionCompetitionSceneShip? shipItem, Camera? targetCamera)
    {
        _shipItem = shipItem;
        _targetCamera = targetCamera;
        _targeTransform = shipItem?.Node;
        _isNew = true;
        if (shipItem is null)
        {
            Node.SetActive(false);
            return;
        }

        RefreshNameText();
        _textMyTeam.Node.SetActive(shipItem.IsMyTeam());
        _textNameOthers.Node.SetActive(!shipItem.IsMyTeam());
    }

    public void RefreshNameText()
    {
        if (_shipItem?.GetTeamName() is not { } name) return;
        _textNameOthers.Value = _textMyTeam.Value = _needShorten ? Utils.ShortenNick(name, ShortLength) : name;
        _isNew = true; // a longer name would lie on its neighbours while it climbs
    }

    public void SetNameShortenState(bool needShorten) => _needShorten = needShorten;

    internal void MoveToShip()
    {
        if (_targeTransform.Alive() is not { } ship || _targetCamera.Alive() is not { } camera || Global.UiCamera is not { } ui) return;
        float depth = ui.WorldToScreen(Node.Position).Z;
        Vector3 place = camera.WorldToScreen(ship.Position);
        Node.Position = ui.ScreenToWorld(new Vector3(place.X, place.Y, depth));
        _place = Node.LocalPosition;
        _level = 0;
    }

    /// <summary>Moves this name's place above the other name if the two would overlap, and says whether it did.</summary>
    internal bool TryClimbOver(UIUnionCompetitionNameBoard other)
    {
        // One that is up there already stays a little longer: ships side by side change places all the time.
        float stay = _climbed > 1 ? Gap : 0;
        float above = _place.Y + _level - other._place.Y - other._level;
        if (above > Height - 1 || above < 1 - Height - stay) return false;
        if (Math.Abs(_place.X - other._place.X) > (Width + other.Width) / 2 + Gap + stay) return false;
        _level += Height - above;
        return true;
    }

    internal void Climb()
    {
        // Before the start the camera comes and goes over a full row of names, which leaves no room to climb past each other.
        float step = ClimbSpeed * Time.Delta;
        _climbed = _isNew || _needShorten ? _level : _climbed + Math.Clamp(_level - _climbed, -step, step);
        _isNew = false;
        Node.LocalPosition = _place + new Vector3(0, _climbed, 0);
    }
}
