using Tidewarden.Client;
using static Tidewarden.Client.PropFlyDestinationAnchor;
using static Tidewarden.Client.PushRewardInfo;

namespace Tidewarden.Play;

/// <summary>The lucky box, and the galleries of effects around rewards: flying icons, progress bars, figures.</summary>
public static class EffectSteps
{
    /// <summary>The box's entry, from its contents in words: "money 500 guardCard-7 1".</summary>
    public static RewardDetailData LuckyBox(int id, string contents)
    {
        var box = new RewardDetailData(PropertyNames.LuckyBox, 1, 1, id, "");
        box.actualRewardList.AddRange(Entries(contents));
        return box;
    }

    [Step("lucky-box", "opens lucky box N with these contents (money 500 guardCard-7 1), of which the server knows nothing")]
    private static void OpenLuckyBox(PlaySession play, int id, string rest)
    {
        CoroutineProxy.Start(UILuckyBox.Show(new UILuckyBox.OpenParam(LuckyBox(id, rest), null)));
        play.ExpectSound("GuardCardBoxAppear");
    }

    [Step("fetch-lucky-box", "asks what lucky box N holds, and waits for its archive")]
    private static void FetchLuckyBox(PlaySession play, int id)
    {
        CoroutineProxy.Start(SimpleActivityMgr.Instance.RequestLuckyBoxConfig(id));
        play.ExpectEvent(EventNames.OnPropIconBundleLoaded);
    }

    [Step("wire-fly-paths", "makes the buttons of Gallery/FlyPaths work, and lets its boat sail")]
    private static void WireFlyPaths(PlaySession play)
    {
        Node page = NodeSearch.Find("Container")!;
        Wire("Straight", "Piece", "Entrance", PropFlyDestination.MainEntrance, null);
        Wire("Drop", "Coins", "Storage", PropFlyDestination.SceneSubsidyStorage, SpecialFly_DropDown);

        var curve = page.Require<BezierCurve>("Sea");
        Node dot = page.Find("Sea/Dots/Dot")!, boat = page.Find("Sea/Boat")!;
        int dots = (int)(curve.length / 22);
        for (int i = 0; i < dots; i++)
        {
            Node copy = dot.Copy(dot.Parent);
            copy.SetActive(true);
            copy.Position = curve.GetPointAt((i + 0.5f) / dots);
        }
        Tween.To(0, 1, 5, t => boat.Position = curve.GetPointAt(t)).Eased(Ease.InOutSine).Endless(Loop.Yoyo).For(boat);
        play.Frames(1);

        void Wire(string button, string tile, string target, PropFlyDestination destination, PropFlyController? flight)
        {
            int arrived = 0;
            page.Require<PropFlyDestinationAnchor>(target).SetParam("", Arrive, flight);
            page.Require<Button>(button).Clicked += () =>
                EventCenter.Invoke(EventNames.SpriteFly, new PropFlyParam(page.Find($"{tile}/Icon")!, new(destination)));

            void Arrive()
            {
                page.Require<Text>($"{target}/Timer/Label").Value = $"{++arrived}";
                page.Require<EntranceShakerWithCollectEffect>(target).Shake();
            }
        }
    }

    [Step("wire-progress", "gives the bars of Gallery/Progress their targets, and makes its button work")]
    private static void WireProgress(PlaySession play)
    {
        Node page = NodeSearch.Find("Container")!;
        string[] prizes = ["tili 20", "money 300000 diamond 5", "money 2000000 tili 80 diamond 50 chestBox-1 1"];
        string[] icons = ["icon/chest-wood", "icon/chest-blue", "icon/chest-gold"];
        int score = 0;
        RewardTargetProgressSlider[] bars = [Bar("Even", 100, 300, 1000), Bar("ByValue", 400, 600, 1000), Bar("Capped", 200, 700, 1000)];
        page.Require<Button>("Gain").Clicked += () => SetScore(score + 250);
        SetScore(200);
        play.Frames(1);

        void SetScore(int value)
        {
            score = value;
            page.Require<Text>("Score").Value = $"{value} points";
            foreach (RewardTargetProgressSlider bar in bars)
            {
                bar.SetValue(score, showAni: true);
                bar.RefreshItems();
            }
        }

        RewardTargetProgressSlider Bar(string name, params int[] values)
        {
            RewardTargetData[] targets =
                [.. values.Select((value, i) => new RewardTargetData { Value = value, reward = new RewardData(Entries(prizes[i])) })];
            var bar = page.Require<RewardTargetProgressSlider>(name);
            bar.OriginItemGO.Require<Text>("Label").Value = "0";
            bar.Init(targets, Fill, initGoStatus: true);
            return bar;

            void Fill(Node marker, int i)
            {
                marker.Name = $"Stage{i + 1}";
                marker.Require<Text>("Label").Value = $"{values[i]}";
                marker.Find("Reached")!.SetActive(score >= values[i]);
                marker.Find("Icon")!.SetActive(true);
                marker.Require<Image>("Icon").Sprite = Archives.Find<Sprite>(icons[i]);
                var button = marker.Require<Button>("Icon");
                button.ClearListeners();
                button.Clicked += () => CoroutineProxy.Start(StageRewardBubble.Show(marker.Find("Bubble")!, targets[i].reward, i));
            }
        }
    }

    [Step("wire-figures", "makes the button of Gallery/Figures work")]
    private static void WireFigures(PlaySession play)
    {
        Node page = NodeSearch.Find("Container")!;
        page.Require<Button>("Play").Clicked += () =>
        {
            page.Find("Named/Figure")!.Restart();
            page.Find("Shown/Figure")!.Restart();
            page.Require<HeadAnimation>("Spinning/Figure").Show(0.1f);
            var holder = page.Require<AttachSpriteToSpine>("Holding/Figure");
            holder.Attach(Archives.Find<Sprite>("icon/gem")!, "held", 0.9f);
            holder.PlayAnimationList(["hop", "wave", "idle"]);
        };
        play.Frames(1);
    }

    [Step("wire-effect-helpers", "scales the fountains of Gallery/EffectHelpers, and sends its comet round")]
    private static void WireEffectHelpers(PlaySession play)
    {
        var pieces = NodeSearch.Find("Page")!.Require<EffectObj>();
        pieces.Ani0!.Require<ParticleScaler>().ChangeScale(0.5f);
        pieces.Ani1!.Require<ParticleScaler>().ChangeScale(1.4f);
        Vector3[] eight = [.. Enumerable.Range(0, 900).Select(i => new Vector3(100 * float.SinPi(i / 36f), 70 * float.SinPi(i / 18f), 0))];
        CoroutineProxy.Start(new MoveByRoadmap(pieces.Ani2, eight, isLocal: true));
        play.Frames(1);
    }

    private static List<RewardDetailData> Entries(string words) =>
    [
        .. from pair in words.Split(' ', StringSplitOptions.RemoveEmptyEntries).Chunk(2)
           let kind = pair[0].Split('-')
           select new RewardDetailData(kind[0], long.Parse(pair[1]), long.Parse(pair[1]), kind is [_, var subKey] ? int.Parse(subKey) : 0, ""),
    ];
}
