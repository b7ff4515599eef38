using System.Globalization;

namespace Tidewarden.Client;

public static class VersionUtils
{
    private static readonly int[] Weights = [1_000_000, 10_000, 100, 1];

    extension(Utils)
    {
        /// <summary>"1.8.2.7" as 1,080,207, to compare versions by. 0 with fewer than three parts, or a part that is no number.</summary>
        public static int GetVersionCode(string? version)
        {
            string[] parts = (version ?? "").Split('.');
            if (parts.Length < 3) return 0;
            long code = 0;
            for (int i = 0; i < Math.Min(parts.Length, Weights.Length); i++)
            {
                if (!int.TryParse(parts[i], NumberStyles.Integer, CultureInfo.InvariantCulture, out int part))
                    return 0;
                code += (long)part * Weights[i];
            }
            return int.CreateSaturating(code);
        }

        /// <summary>"1.8.2.377" as "1.8.2".</summary>
        public static string TrimFullVersionToShortVersion(string fullVersion) => string.Join('.', fullVersion.Split('.').Take(3));

        public static string AddVersionFlag(string version) => "v" + version;

        public static string GetVersionTextWithBuildName() => $"{Global.FullVersion}:{GameSettings.Instance.BuildNumber}";
    }
}
