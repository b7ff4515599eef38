namespace Tidewarden.Content;

/// <summary>What the "mesh", "icon" and "picture" entries of the recipes become.</summary>
internal static class SingleModels
{
    private const int IconSize = 256;

    public static void Add(AssetSet assets, ModelBook book, ModelLine entry)
    {
        Variables palette = book.Palette(null);
        Shape shape = new Modeller(book, palette).Add(entry, Matrix4x4.Identity).Shape;
        string name = entry.Word(0);
        if (shape.Triangles == 0) throw entry.Error($"'{name}' is empty");
        if (entry.Named.ContainsKey("live"))
        {
            assets.Add(name, MeshWriter.Ending, MeshWriter.Live(shape));
            return;
        }

        var around = new Modeller(book, palette);
        foreach (ModelLine line in entry.Children.Where(line => line.Verb == "around"))
            around.Add(line, Matrix4x4.Identity);
        float above = entry.Number("above", palette, 23);
        Vector3 viewer = Turns.ToViewer(above);
        if (entry.Verb == "mesh")
        {
            Vector3[] viewers =
                [viewer, Turns.ToViewer(above, 35), Turns.ToViewer(above, -35), Turns.ToViewer(above + 25), Turns.ToViewer(above / 4)];
            var baker = new LightBaker(shape, viewers, around.Shape)
            {
                Finest = entry.Number("finest", palette, 0.2f), KeepsHidden = entry.Named.ContainsKey("whole"),
            };
            assets.Add(name, MeshWriter.Ending, MeshWriter.Baked(baker.Bake().Apply(shape, viewer)));
            return;
        }

        Shape lit = new LightBaker(shape, [viewer], around.Shape) { Finest = 0.08f, Tolerance = 0.015f, KeepsHidden = true }
            .Bake().Apply(shape, viewer);
        byte[] png = new ModelPicture((int)entry.Number("size", palette, IconSize), viewer) { Least = entry.Number("least", palette, 0) }.Png(lit);
        if (entry.Verb == "picture") assets.AddPicture(name, png, ownPage: true);
        else
        {
            Icons.AddIcon(assets, $"icon/{name}", png, large: false);
            Icons.AddIcon(assets, $"icon/large/{name}", png, large: true);
        }
    }
}
