using SkiaSharp;
using Tidewarden.Content;

namespace Tidewarden.UnitTests;

public sealed class FigureRecipeTests
{
    private const string Robot = """
        figure A/Robot above=0 points=10 paint=#FF0000
          skin blue paint=#0000FF
          piece body at=0,1,0
            box paint 2 4 2 bevel=0
            piece arm at=2,3,0 mirrorX layer=-1
              box 1 3 1 1 bevel=0 at=1.5,0,0
            piece eye at=0,2,0 inlaid
              box 1 1.6 1 1 bevel=0
              look open
                box 1 1 1 3 bevel=0
              look shut
                box 1 1 .2 3 bevel=0
        """;

    [Fact]
    public void Joints_become_the_rest_pose_and_each_piece_lies_where_the_model_has_it()
    {
        Assert.Equal("""
            pictures A/Robot-
            bone body on=root at=0,10
            bone armL on=body at=-20,30
            bone armR on=body at=20,30
            bone eye on=body at=0,20
            slot armL picture=armL at=-15,5
            slot armR picture=armR at=15,5
            slot body picture=body at=0,20
            slot eye picture=eye-open at=0,5
            skin blue
              body=body-blue

            """, System.Text.Encoding.UTF8.GetString(Make(Robot)["A/Robot"].Data.Read()));
    }

    [Theory]
    [InlineData("body", 42, 82, 40 * 80)]
    [InlineData("armL", 62, 22, 60 * 20)]
    [InlineData("eye-open", 22, 22, 20 * 20)] // without what is sunk into the body
    [InlineData("eye-shut", 22, 22, 20 * 4)]
    public void Pictures_have_one_scale_and_are_cut_to_the_outline_of_their_piece(string name, int width, int height, int covered)
    {
        Asset sprite = Make(Robot)[$"A/Robot-{name}"];
        using SKBitmap picture = SKBitmap.Decode(sprite.Data.Read());
        Assert.Equal(width, picture.Width);
        Assert.Equal(height, picture.Height);
        Assert.Equal(covered, picture.Pixels.Count(pixel => pixel.Alpha > 0));
        Assert.False(sprite.Picture!.OwnPage);
    }

    [Theory]
    [InlineData("box 1 1 1 1", "belongs in a piece")]
    [InlineData("look a", "a look belongs in a piece")]
    [InlineData("piece a\n  piece a", "'a' already")]
    [InlineData("piece a\n    ball 1 2\n    piece b inlaid\n      ball 1 .5", "nothing of 'b' can be seen")]
    public void Faults_are_named(string body, string reason) =>
        Assert.Contains(reason, Assert.Throws<InvalidDataException>(() => Make("figure A/a points=4\n  " + body)).Message);

    private static Dictionary<string, Asset> Make(string recipe)
    {
        var book = new ModelBook(ModelLine.ReadAll(recipe, (_, reason) => new InvalidDataException(reason)));
        var assets = new AssetSet();
        Figures.Add(assets, book, book.All("figure").Single());
        return assets.ToDictionary(asset => asset.Name);
    }
}
