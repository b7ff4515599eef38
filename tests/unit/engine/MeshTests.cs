namespace Tidewarden.UnitTests;

public sealed class MeshTests : WorldTest
{
    private static readonly Vertex[] Triangle =
    [
        new(new Vector3(-20, 0.123f, 7), new Vector4(1, 0.5f, 0, 1)) { Normal = -Vector3.UnitZ, Uv = new Vector2(0.25f, 1), Sway = 0.7f },
        new(new Vector3(31, 4, 7), new Vector4(0, 0.2f, 1, 1)) { Normal = Vector3.UnitY, Glow = 1 },
        new(new Vector3(0.5f, -2, 7), new Vector4(0.3f, 0.3f, 0.3f, 1)) { Uv = new Vector2(0.6f, 0.1f), Gloss = 0.4f },
    ];

    [Fact]
    public void A_mesh_comes_back_from_its_file()
    {
        (Vertex[] vertices, ushort[] indices) = MeshFile.Read(MeshFile.Write(Triangle, [2, 0, 1]));

        Assert.Equal([2, 0, 1], indices);
        foreach ((Vertex written, Vertex read) in Triangle.Zip(vertices))
        {
            Assert.True(Vector3.Distance(written.Position, read.Position) + Vector2.Distance(written.Uv, read.Uv) < 0.001f);
            Assert.True(Vector4.Distance(written.Color, read.Color) + Vector3.Distance(written.Normal, read.Normal) < 0.01f);
            Assert.True(
                Vector3.Distance(new Vector3(written.Sway, written.Glow, written.Gloss), new Vector3(read.Sway, read.Glow, read.Gloss)) < 0.01f);
        }
    }

    [Fact]
    public void A_damaged_mesh_never_reaches_the_graphics_card()
    {
        byte[] whole = MeshFile.Write(Triangle, [0, 1, 2]);

        for (int length = 0; length < whole.Length; length++)
            Assert.Throws<InvalidDataException>(() => MeshFile.Read(whole[..length]));
        Assert.Throws<InvalidDataException>(() => MeshFile.Read(MeshFile.Write(Triangle, [0, 1, 3])));
        Assert.Throws<ArgumentException>(() => new Mesh(Triangle, [0, 1, 3]));
    }

    [Fact]
    public void A_renderers_own_material_leaves_the_shared_one_alone()
    {
        Template template =
            Template.Parse("A", """<template><MeshRenderer sharedMaterial="lit; _Percent = 0.5"/></template>""", Archives.Source);
        MeshRenderer first = template.Instantiate<MeshRenderer>();
        MeshRenderer second = template.Instantiate<MeshRenderer>();

        first.Material.SetFloat(Material.Percent, 1);
        first.SharedMaterial.SetColor(Material.Tint, Color.Black);

        Assert.Equal(Surface.Lit, second.Material.Surface);
        Assert.Equal(0.5f, second.Material.GetFloat(Material.Percent));
        Assert.Equal(Color.Black, second.Material.GetColor(Material.Tint));
        Assert.Equal((1, Color.White), (first.Material.GetFloat(Material.Percent), first.Material.GetColor(Material.Tint)));

        MeshRenderer copy = first.Copy(null);
        first.Material.SetFloat(Material.Percent, 2);
        Assert.Equal(1, copy.Material.GetFloat(Material.Percent));
    }

    [Fact]
    public void The_ground_has_the_shadows_of_its_own_island_while_they_stand()
    {
        static GroundPatch Dark(int column) => new(column, 0, 1, 1, [255, 0, 255, 255]);
        Node island = new("Island"), other = new("Other");
        GroundMap map = new Node("Land", island).Add<GroundMap>(map => map.Land = Dark(0));
        Node building = new Node("Model", new Node("Holder", island)).Add<GroundShadow>(shadow => shadow.Patch = Dark(1)).Node;
        new Node("Model", other).Add<GroundShadow>(shadow => shadow.Patch = Dark(2));
        byte[] Sun() => [.. Enumerable.Range(0, 3).Select(column => map.Texture.ReadPixels()!.Bytes[column * 4 + 1])];

        Assert.Equal([0, 0, 255], Sun());
        building.Destroy();
        World.Step();
        Assert.Equal([0, 255, 255], Sun());
    }

    [Fact]
    public void Turning_a_face_clockwise_brings_its_sectors_to_the_top_in_order()
    {
        SectorFace face = new Node("Face").Add<SectorFace>();
        Color[] colors = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1), Color.Black];
        face.SetSectors(colors, colors);
        Pixels picture = face.Paint().ReadPixels()!;

        for (int sector = 0; sector < 4; sector++)
        {
            face.Node.LocalEuler = new Vector3(0, 0, 360 - sector * 90);
            Vector3 top = face.Node.ToLocal(Vector3.UnitY * 0.6f);
            Span<byte> pixel = picture.Row((int)((1 - top.Y) / 2 * picture.Height))[((int)((1 + top.X) / 2 * picture.Width) * 4)..];
            Assert.Equal(colors[sector], Color.Bytes(pixel[0], pixel[1], pixel[2]));
        }
    }

    [Theory]
    [InlineData(1f, -0.25f, 22, 28)]
    [InlineData(0.5f, 0, 47, 50)] // the crests are cut at the fill
    public void The_waves_of_a_gauge_stand_at_the_height_of_its_material(float fill, float height, float lowest, float highest)
    {
        WaterImage gauge = new Node("Gauge").Add<WaterImage>(water => water.Fill = fill);
        gauge.Rect.Size = new Vector2(100);
        gauge.Material.SetVector("_Move", new Vector4(0, height, 0, 0));

        float[] surface = [.. gauge.Mesh.Corners.ToArray().Select(corner => corner.Position.Y + 50).Where(y => y > 0)];

        Assert.Equal(lowest, surface.Min(), 0.1f);
        Assert.Equal(highest, surface.Max(), 0.1f);
    }
}
