using SkiaSharp;
using static Tidewarden.Content.GeneratedTemplate;

namespace Tidewarden.Content;

/// <summary>Makes all forms of one building of an island, standing on its site, with their shadows and cards.</summary>
internal static class IslandBuildings
{
    private const int CardSize = 204, PortraitSize = 384;

    /// <summary>The last and dearest building of an island stands for it over an upgraded wheel.</summary>
    private const int HandbookSlot = IslandPlan.Slots - 1;

    public static void Add(AssetSet assets, IslandPlan island, Site site, BuildingKit kit)
    {
        Variables palette = island.Palette();
        Matrix4x4 onCard = Turns.Y(site.Building.Number("turn", palette, 20));
        var card = new ModelPicture(CardSize, IslandViews.Card) { Least = site.Building.Number("least", palette), Samples = 2 };
        string ShadowOf(int level) => island.NameOf($"{site.Slot + 1}_{level}_shadow");

        kit.HelpBake(site.Building);
        for (int level = 1; level <= BuildingKit.Levels; level++)
        {
            foreach (bool damaged in new[] { false, true })
            {
                string name = $"{site.Slot + 1}_{level}_{(damaged ? 1 : 0)}";
                Shape form = kit.Form(site.Building, level, damaged, palette);
                BakedLight light = kit.LightOf(site.Building, level, damaged);
                Shape placed = form.Moved(site.Place);
                GeneratedTemplate.Add(assets, island.NameOf(name),
                    Element("GroundShadow", ("patch", ShadowOf(BuildingKit.ShapeLevel(level, damaged)))),
                    Renderers(assets, island.NameOf(name + "_mesh"), light.Apply(placed, IslandViews.Usual)));
                if (damaged) continue;

                assets.Add(ShadowOf(level), ".ground", GroundShadows.OfBuilding(island.Terrain, placed.Part(0)).Write());
                Shape shown = light.Apply(form.Moved(onCard), IslandViews.Card);
                assets.AddPicture($"Archives/ui_island_{island.Id}/{name}", card.Png(shown));
                if (site.Slot == HandbookSlot && level == BuildingKit.Levels) AddPortraits(assets, island, shown);
            }
        }
    }

    /// <summary>The two pictures for the upgraded wheel: asleep in the blue of the night, and awake in a golden halo.</summary>
    private static void AddPortraits(AssetSet assets, IslandPlan island, Shape lit)
    {
        static Vector3 Asleep(Vector3 color) =>
            Vector3.Lerp(new Vector3(0.12f, 0.2f, 0.42f), new Vector3(0.55f, 0.66f, 0.86f), Vector3.Sum(color) / 3);
        var portrait = new ModelPicture(PortraitSize, IslandViews.Card) { Samples = 2, Halo = SKColors.Transparent };
        assets.Add(island.NameOf("role"), ".png",
            portrait.Png(new Shape { Corners = lit.Corners.ConvertAll(c => c with { Color = Asleep(c.Color) }) }));
        assets.Add(island.NameOf("roleLight"), ".png", (portrait with { Halo = new SKColor(0xFFFFE27A) }).Png(lit));
    }
}
