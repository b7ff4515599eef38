namespace Tidewarden.Client;

/// <summary>What snowballs bring down, shown where it was won.</summary>
public sealed class VadedIvorReward : Component
{
    public void PlayEntryAppear()
    {
    }

    public void PlayReward(RewardData reward, Vector2 startPoint, float timeScale)
    {
        if (reward.RewardCount == 0 || reward.RewardList[0] is not { PropertyKey: not PropertyNames.ShotBirdProp } entry) return;
        UserPropertyData property = Global.userData.GetUserPropertyData(entry.PropertyKey);
        property.AddGain(entry.minNum, Global.userData.Stamps.Now);
    }
}
