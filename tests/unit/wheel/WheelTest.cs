using Tidewarden.Play;

namespace Tidewarden.UnitTests;

/// <summary>Base of tests that stand before the wheel of the second island, with 100,000 coins, 40 energy, one shield and the bet open.</summary>
public abstract class WheelTest : SignedInTest
{
    protected const string SpinPath = "zhuanpan/play/";

    protected WheelTest()
    {
        SignIn("island 2", "unlock all", "set money 100000", "set tili 40", "set shield 1",
            $"guides-seen {(int)GuideID.Usectopus}");
        Play.ExpectLedger();
    }

    protected static Wheel TheWheel => Wheel.Instance!;

    protected static WheelRotate Rotation => TheWheel.wheelRotate;

    protected void Bet(int multiple)
    {
        UIBet.ChangeMultiple(multiple);
        Play.Frames(1).ExpectInput();
    }

    /// <summary>Spins with a reply that the server would not give.</summary>
    protected void SpinWith(string data)
    {
        Server($"answer {SpinPath} {data}");
        Play.Spin();
    }

    /// <summary>Begins a round as if a spin had landed on its sector and the round's feature had accepted it.</summary>
    protected void LeadIn(string type)
    {
        TheWheel.wheelEffect.Init(type);
        SecondsUntil(() => WheelEffect.IsReady(type));
        TheWheel.SetPlaying(true);
        TheWheel.wheelEffect.PlayWheelResultEffect(new Wheel.ResultInfo(type, 0, 40));
    }

    protected double SecondsUntil(Func<bool> condition)
    {
        double start = Time.ExactNow;
        Play.Until(condition, () => "it has not happened", limit: 40);
        return Time.ExactNow - start;
    }
}
