namespace Tidewarden.Client;

/// <summary>The pet beside the wheel. A tap on it leads to all the others.</summary>
public sealed class MainEntranceItem_Pet : MainEntranceItem
{
    private const float IdleEffectDelay = 1, RelaxCheckSeconds = 0.5f, ShortestRelaxGap = 8, LongestRelaxGap = 10;
    private const float BobHeight = 0.16f, BobSeconds = 0.55f;

    /// <summary>With the triggers "in", "out", "click", "relax" and "scare".</summary>
    [Bound] private Animator _anim = null!;

    [Bound] private Node _comeInEffectGO = null!;
    [Bound] private Node _idleEffectGO = null!;

    /// <summary>Tells of a new pet.</summary>
    [Bound] private TapShowItem _tapItem = null!;

    [Bound] private Node _flyTarget = null!;

    /// <summary>The part of the pet that can be pressed.</summary>
    [Bound] private Button3D _button = null!;

    private readonly Listeners _listeners = new();
    private Vector3 _originPos;
    private AnimStatusBase? _animStatus;

    protected override Node GuideTarget => _button.Node;

    protected override void OnItemAwake()
    {
        _idleEffectGO.SetActive(true);
        _comeInEffectGO.SetActive(false);
        _originPos = _tapItem.Node.LocalPosition;

        // The position in its template counts from the player's island, like that of the scenery.
        Node.Position += MainSceneLayout.Home;
        Node.SetParent(Global.MainScene, keepWorldPlace: true);
        _listeners.On<string>(EventNames.RefreshActivityStatus, OnRefreshActivityStatus);
        SetAnimStatus(Global.Camera?.Status ?? CameraStatus.Wheel);
        UIPetMgr.Instance.RegisterFlyTarget(_flyTarget);
    }

    protected override void OnItemDestory()
    {
        _animStatus?.Exit();
        (Data as ActDataPet)?.Unload();
        _listeners.Clear();
    }

    protected override void OnItemEnable()
    {
        Listeners.On<CameraStatus>(EventNames.CameraStatus, OnCamChange);
        (_animStatus as AnimStatusNormal)?.Relax();
    }

    protected override void SetNotice() => _animStatus?.SetNotice();

    private void OnCamChange(CameraStatus status)
    {
        SetAnimStatus(status);
        _animStatus?.OnCamChange(status);
    }

    private void SetAnimStatus(CameraStatus status)
    {
        bool isSealed = status == CameraStatus.Seal;
        bool wasSealed = _animStatus is AnimStatusWheelSeal;
        if (_animStatus is not null && isSealed == wasSealed) return;
        _animStatus?.Exit();
        _animStatus = isSealed ? new AnimStatusWheelSeal(this) : new AnimStatusNormal(this);
    }

    // Until the player has unlocked the pets, there is none to show.
    private void OnRefreshActivityStatus(string id)
    {
        if (id == Data?.Id) Node.SetActive(Data.IsActive);
    }

    private class AnimStatusBase(MainEntranceItem_Pet entrance)
    {
        protected MainEntranceItem_Pet Entrance => entrance;

        protected Animator Anim => entrance._anim;

        public virtual void SetNotice() { }

        public virtual void OnCamChange(CameraStatus status) { }

        public virtual void Exit() { }
    }

    private sealed class AnimStatusNormal : AnimStatusBase
    {
        private bool _isShow = true, _clicked, _forceHide;
        private double _time;
        private Routine? _cRelex;

        public AnimStatusNormal(MainEntranceItem_Pet entrance) : base(entrance)
        {
            Touch.OnPointerDown += OnPointerDown;
            Touch.OnPointerUp += OnPointerUp;
            Touch.OnClick += OnClick;
            Bubble.HideImmediately();
            if (entrance.IsRunning) Relax();
        }

        private TapShowItem Bubble => Entrance._tapItem;

        private Button3D Touch => Entrance._button;

        public override void SetNotice()
        {
            Bubble.Node.LocalPosition = Entrance._originPos;
            if (Entrance.Data is not { IsNotice: true } || _forceHide) Bubble.HideImmediately();
            else Bubble.Show(onTapEmpty: static () => { }, onShowDone: Bob);
        }

        public override void OnCamChange(CameraStatus status)
        {
            if (status == CameraStatus.Wheel)
            {
                if (!_isShow) ComeIn();
                _forceHide = false;
                SetNotice();
            }
            else if (status == CameraStatus.Skin && _isShow)
            {
                Anim.SetTrigger("out");
                Entrance.Run(PlayIdleEffect(false));
                _isShow = false;
                Bubble.HideImmediately();
            }
        }

        public override void Exit()
        {
            _cRelex?.Stop();
            Touch.OnPointerDown -= OnPointerDown;
            Touch.OnPointerUp -= OnPointerUp;
            Touch.OnClick -= OnClick;
        }

        /// <summary>Lets the pet stretch now and then. Switching the entrance off ends that, so this is called whenever it is switched on.</summary>
        public void Relax()
        {
            _cRelex?.Stop();
            _cRelex = Entrance.Run(PlayRelaxEffect());
        }

        private void ComeIn()
        {
            _time = Time.ExactNow;
            Anim.SetTrigger("in");
            Entrance._comeInEffectGO.Restart();
            Entrance.Run(PlayIdleEffect(true));
            _isShow = true;
        }

        private void OnPointerDown()
        {
            Anim.SetTrigger("click");
            _time = Time.ExactNow;
            _clicked = true;
        }

        private void OnPointerUp() => _clicked = false;

        private void OnClick()
        {
            if (!_isShow) return;
            Entrance.OnClick();
            _forceHide = true;
            Bubble.HideImmediately();
        }

        private void Bob()
        {
            Tween.StopAll(Bubble.Node);
            Bubble.Node.MoveLocalYTo(Entrance._originPos.Y + BobHeight, BobSeconds).Endless(Loop.Yoyo);
        }

        private IEnumerator PlayIdleEffect(bool play)
        {
            yield return Wait.Seconds(IdleEffectDelay);
            Entrance._idleEffectGO.SetActive(false);
            Entrance._idleEffectGO.SetActive(play);
        }

        private IEnumerator PlayRelaxEffect()
        {
            float gap = Chance.Show.Range(ShortestRelaxGap, LongestRelaxGap);
            while (true)
            {
                yield return Wait.Seconds(RelaxCheckSeconds);
                if (_clicked && Input.PointerHeld || !_isShow || Time.ExactNow - _time <= gap) continue;
                Anim.SetTrigger("relax");
                gap = Chance.Show.Range(ShortestRelaxGap, LongestRelaxGap);
                _time = Time.ExactNow;
            }
        }
    }

    private sealed class AnimStatusWheelSeal : AnimStatusBase
    {
        private readonly Listeners _listeners = new();

        public AnimStatusWheelSeal(MainEntranceItem_Pet entrance) : base(entrance) =>
            _listeners.On(EventNames.WheelSealHit, () => Anim.SetTrigger("scare"));

        public override void Exit() => _listeners.Clear();
    }
}
