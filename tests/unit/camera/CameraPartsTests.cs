namespace Tidewarden.UnitTests;

public sealed class CameraPartsTests : WorldTest
{
    [Fact]
    public void A_map_is_walked_in_steps_of_its_speed_with_angles_that_jump()
    {
        var node = new Node("Walker");
        var walk = new MoveByMap(node, [Vector3.Zero, new(2, 0, 0), new(6, 0, 0)], [Vector3.Zero, new(0, 40, 0)], isLocal: true) { Speed = 0.5f };
        var visited = new List<(float, float)>();
        while (walk.MoveNext()) visited.Add((node.LocalPosition.X, MathF.Round(node.LocalEuler.Y)));
        Assert.Equal([(0, 0), (1, 0), (2, 40), (4, 40), (6, 40)], visited);
    }

    [Theory]
    [InlineData(800, 1000, 90)]
    [InlineData(500, 2000, 126.87f)]
    public void Only_a_taller_screen_widens_the_view(float width, float height, float field) =>
        Assert.Equal(field, new Node("Lens").Add<CameraAdaptive>().Fit(90, new Vector2(width, height), new Vector2(500, 1000)), 0.01f);

    [Fact]
    public void A_node_that_a_view_has_switched_off_comes_back_with_its_own()
    {
        Node node = Template.Parse("Gull", """<template><EnableByCameraStatus visibleStatusList="build, wheel"/></template>""", Archives.Source)
            .Instantiate();
        EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Help);
        Assert.False(node.Active);
        EventCenter.Invoke(EventNames.CameraStatus, CameraStatus.Wheel);
        Assert.True(node.Active);
    }
}
