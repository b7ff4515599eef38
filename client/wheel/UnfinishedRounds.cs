namespace Tidewarden.Client;

/// <summary>Takes the player back into a round that the wheel granted before the last logout, as if it had just stopped there.</summary>
public static class UnfinishedRounds
{
    private const float MostIdleSeconds = 5;

    /// <summary>Queues the round if the login reply names it and holds its target.</summary>
    /// <param name="kind">The sector's type, which is also the reply's "status".</param>
    /// <param name="view">The camera's status in which the round is played.</param>
    /// <param name="prepare">Hands the reply to the round; false when it finds no usable target.</param>
    public static void Queue(JsonNode? reply, string kind, CameraStatus view, Func<bool> prepare)
    {
        if (reply.GetString("status") != kind || reply.GetJson(kind + "Target") is null) return;

        // Somebody who has gone off to build at once finds the round on coming back.
        GameStartTask.Queue(Steps, () => WheelEffect.IsReady(kind) && NavigationMgr.Instance.IsOnWheelPage);

        IEnumerator Steps()
        {
            if (prepare()) yield return Resume(kind, view);
        }
    }

    /// <summary>A routine that ends when the prepared round has been played and the player is back at the wheel.</summary>
    public static IEnumerator Resume(string kind, CameraStatus view)
    {
        yield return Wait.Until(() => Global.gameStatus == GameStatus.Playing);
        Wheel wheel = Wheel.Instance!;
        wheel.SetPlaying(true);
        wheel.wheelEffect.PlayWheelResultEffect(new Wheel.ResultInfo(kind, 0, Global.userData.Energy.ValueInt));
        // A round that ends without ever coming into view must not keep every later task waiting.
        float idle = 0;
        while (Global.Camera?.Status != view && idle <= MostIdleSeconds)
        {
            yield return null;
            idle = wheel.IsPlaying ? 0 : idle + Time.Delta;
        }

        yield return Wait.Until(() => NavigationMgr.Instance.IsOnWheelPage);
    }
}
