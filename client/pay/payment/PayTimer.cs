using System.Globalization;

namespace Tidewarden.Client;

/// <summary>Ends a payment that the store leaves unanswered. Time in which the player is not looking at the game starts the count anew.</summary>
internal sealed class PayTimer
{
    private const float SDK_PAY_CALLBACK_TIMEOUT = 120;

    private Routine? _routine;
    private float _payStartTime;

    public void Start()
    {
        Exit();
        _routine = CoroutineProxy.Start(Count());
    }

    public void Exit()
    {
        Routine? running = _routine;
        _routine = null;
        running?.Stop();
    }

    public void OnGamePause(bool isPause) => _payStartTime = Time.Now;

    private IEnumerator Count()
    {
        _payStartTime = Time.Now;
        while (Time.Now - _payStartTime <= SDK_PAY_CALLBACK_TIMEOUT)
        {
            yield return null;
            if (!GameManager.Instance.IsOnFocus || PhoneSheet.IsStanding) _payStartTime = Time.Now;
        }

        _routine = null;
        PayController.StopPay(PayController.ResultType.TimeOut, (Time.Now - _payStartTime).ToString(CultureInfo.InvariantCulture));
    }
}
