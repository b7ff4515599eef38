namespace Tidewarden.Client;

/// <summary>Turning without a spin, as the wheel does that a seal is thrown at, and stopping it so that the throw hits a chosen sector.</summary>
internal sealed class WheelFreeRotation(WheelRotate wheel)
{
    private const float FullSpeed = 500;
    private const float SpeedUpSeconds = 0.4f;

    /// <summary>The degrees by which the wheel can be steered away from its natural course without anybody noticing.</summary>
    private const float offsetAngle = 20;

    private const float SealSpeedDownRate = 0.3f;
    private const float SealSlowDownTime = 1.5f;
    private const float SealBackTime = 1;
    private const float SealBackAngle = 5;

    private bool _keepFreeRotate;
    private float _freeRotateSpeed;

    public IEnumerator Run()
    {
        if (_keepFreeRotate) yield break;
        _keepFreeRotate = true;
        try
        {
            for (float elapsed = 0; _keepFreeRotate; elapsed += Time.Delta)
            {
                _freeRotateSpeed = FullSpeed * Math.Min(1, elapsed / SpeedUpSeconds);
                Turn(_freeRotateSpeed);
                yield return null;
            }
        }
        finally
        {
            _keepFreeRotate = false;
        }
    }

    public IEnumerator Stop(float waitTime, WheelRotate.FilterIndex filter, Action<int>? slowdownCallback)
    {
        _keepFreeRotate = false;
        float predicted = wheel.Angle - waitTime * _freeRotateSpeed;
        int chosen = filter(GetIndexList(predicted));
        float target = FindRoundAngle(predicted, chosen);
        yield return Utils.CallbackTimer(waitTime, progress =>
        {
            if (progress < 1)
            {
                _freeRotateSpeed = CalculateSpeed((1 - progress) * waitTime, target);
                Turn(_freeRotateSpeed);
            }
            else
            {
                wheel.SetAngle(target);
            }
        });

        slowdownCallback?.Invoke(chosen);
        _freeRotateSpeed *= SealSpeedDownRate;
        yield return Utils.CallbackTimer(SealSlowDownTime, progress => Turn(_freeRotateSpeed * (1 - progress)));

        float rest = wheel.Angle;
        yield return Utils.CallbackTimer(SealBackTime, progress => wheel.SetAngle(rest + (1 - float.CosPi(progress)) / 2 * SealBackAngle));
    }

    private void Turn(float degreesPerSecond) => wheel.SetAngle(wheel.Angle - degreesPerSecond * Time.Delta);

    private List<int> GetIndexList(float angle)
    {
        List<int> indexes = [wheel.GetIndex(angle + offsetAngle)];
        int last = wheel.GetIndex(angle - offsetAngle);
        while (indexes[^1] != last) indexes.Add((indexes[^1] + 1) % wheel.SectorCount);
        return indexes;
    }

    /// <summary>Any angle within the sector that is also near the predicted one.</summary>
    private float FindRoundAngle(float predicted, int index)
    {
        float middle = wheel.GetAngle(index);
        middle += MathF.Round((predicted - middle) / 360) * 360;
        float half = wheel.PerAngle / 2;
        return Chance.Show.Range(Math.Max(predicted - offsetAngle, middle - half), Math.Min(predicted + offsetAngle, middle + half));
    }

    /// <summary>This frame's speed, on the even change of speed that reaches the target in the time that is left.</summary>
    private float CalculateSpeed(float time, float target)
    {
        float distance = wheel.Angle - target;
        if (time == 0) return distance;
        float speed = _freeRotateSpeed;
        return (speed + float.Lerp(speed, speed + (distance / time - speed) * 2, Maths.Clamp01(Time.Delta / time))) / 2;
    }
}
