using Tidewarden.Wire;

namespace Tidewarden.Bench;

/// <summary>What one player asks for, without end: mostly spins, some purchases, a few questions. None of it is refused.</summary>
internal sealed class RequestMix(Action<string> control)
{
    private int _count;
    private int _bought;

    public (string Path, Form Form) Next()
    {
        int i = _count++;
        if (i % 2500 == 0)
        {
            foreach (string line in new[] { "island 1", "set tili 5000", "set money 100000000000" }) control(line);
            _bought = 0;
        }

        return (i % 20) switch
        {
            0 or 5 or 10 => ("userplanet/buy/", new Form { ["id"] = _bought % 5 + 1, ["index"] = _bought++ % 25 / 5 + 1 }),
            1 => ("game/update/", []),
            6 => ("zhuanpan/exchange", []),
            11 => ("action/get/", []),
            16 => ("userplanet/get/", new Form { ["puid"] = 100_001 + i % 97 }),
            _ => ("zhuanpan/play/", new Form { ["type"] = 0, ["multiple"] = 1 }),
        };
    }
}
