namespace Tidewarden.Client;

/// <summary>An attack or a raid that the last logout cut short.</summary>
internal static class UnfinishedAttacks
{
    [StartTask(StartStep.UnfinishedRound)]
    private static void Resume(JsonNode? reply)
    {
        int multiple = reply.GetInt("multiple");
        Wheel.Instance?.ResumeBet(multiple);
        UnfinishedRounds.Queue(reply, WheelItemType.Attack, CameraStatus.AttackPrepare,
            () => AttackController.Instance?.Initialize(reply, multiple) == true);
        UnfinishedRounds.Queue(reply, WheelItemType.Steal, CameraStatus.StealPrepare,
            () => Global.stealController?.Initialize(reply, multiple) == true);
    }
}
