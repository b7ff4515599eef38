namespace Tidewarden.Client;

/// <summary>The pointer over the wheel: each line between two sectors pushes it aside, and it springs back when that has passed.</summary>
public sealed class WheelPointer : Component
{
    private const int SpringSteps = 4;

    [Bound] private WheelRotate _wheel = null!;

    /// <summary>Degrees, at the moment a separator slips under it.</summary>
    [Bound] private float _kick = 10;

    /// <summary>A separator touches it so many degrees of the wheel before it passes.</summary>
    [Bound] private float _reach = 7;

    [Bound] private float _stiffness = 1300;
    [Bound] private float _damping = 17;

    private float _wheelAngle;
    private float _lean;
    private float _swing;

    /// <summary>The side from which the nearest separator came: 1 while the wheel turns forward.</summary>
    private float _side = 1;

    protected override void OnEnable() => _wheelAngle = _wheel.Angle;

    protected override void LateUpdate()
    {
        float before = _wheelAngle;
        _wheelAngle = _wheel.Angle;
        if (_wheelAngle == before && _lean == 0 && _swing == 0) return;

        Spring(Math.Min(Time.Delta, 0.05f) / SpringSteps);
        if (_wheel.SeparatorAt(_wheelAngle) != _wheel.SeparatorAt(before))
        {
            bool isFast = _wheel.Stage == WheelRotate.RotateStage.MaxSpeed || _wheel.GetNormalizeSpeed() > 0.9f;
            _side = isFast ? 1 : MathF.Sign(before - _wheelAngle);
            _lean = _side * _kick * Chance.Show.Range(0.9f, 1.25f);
            _swing = 0;
        }
        else
        {
            LeanOnSeparator();
        }

        Node.LocalEuler = new Vector3(0, 0, _lean);
    }

    private void Spring(float seconds)
    {
        for (int i = 0; i < SpringSteps; i++)
        {
            _swing -= (_stiffness * _lean + _damping * _swing) * seconds;
            _lean += _swing * seconds;
        }

        if (MathF.Abs(_lean) < 0.02f && MathF.Abs(_swing) < 0.5f) _lean = _swing = 0;
    }

    private void LeanOnSeparator()
    {
        float intoSector = (_wheel.SeparatorAt(_wheelAngle) * _wheel.PerAngle - _wheelAngle) * _side;
        float pushed = _kick * (1 - (_wheel.PerAngle / 2 - intoSector) / _reach);
        if (pushed > 0 && pushed > _lean * _side)
        {
            _lean = pushed * _side;
            _swing = 0;
        }
    }
}
