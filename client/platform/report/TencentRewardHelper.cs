namespace Tidewarden.Client;

/// <summary>Where a channel may add its own fields to a request that grants a reward. This build's channel has none.</summary>
public static class TencentRewardHelper
{
    public static void Report(ref Form form)
    {
    }
}
