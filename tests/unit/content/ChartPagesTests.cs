namespace Tidewarden.UnitTests;

public sealed class ChartPagesTests
{
    [Theory]
    [InlineData("page 1\n  island 1 0,0\npage 2", "island 2 is on no page")]
    [InlineData("page 1\n  island 1 0,0\n  island 2 0,200\npage 2", "island 2 is on page 1, and its sceneIndex is 2")]
    [InlineData("page 1\n  island 1 0,0\npage 2\n  island 2 0,0\n  island 1 0,200", "island 1 is here twice")]
    [InlineData("page 1\n  island 1 0,0\npage 2\n  island 2 0,0\npage 3", "not those of the table Scene")]
    [InlineData("page 1\n  island 1 0,0\npage 2\n  island 2 0,0", "maxOpenThemeId in SceneCategory")]
    public void Pages_that_differ_from_the_tables_stop_the_build(string pages, string fault)
    {
        using var content = new ContentFixture();
        content.With("tables/Planet.txt", "planetId | sceneIndex\n1 | 1\n2 | 2").With("tables/Scene.txt", "sceneId\n1\n2")
            .With("tables/SceneCategory.txt", "maxOpenThemeId\n1").With("chart/a.chart", pages);

        Assert.Contains(fault, Assert.Single(content.Faults()));
    }
}
