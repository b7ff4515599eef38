namespace Tidewarden.Engine;

/// <summary>Between the screen and the world. No camera stands for the overlay, whose world places are points of the screen.</summary>
public static class ScreenSpace
{
    public static Vector2 ToScreen(Vector3 world, Camera? camera) => (camera?.WorldToScreen(world) ?? world).XY();

    public static Ray RayAt(Vector2 screen, Camera? camera) => camera?.ScreenRay(screen) ?? new Ray(screen.WithZ(-1), Vector3.UnitZ);

    /// <summary>The place on a node's plane, in its own space, that lies under a place of the screen.</summary>
    public static Vector2 ToLocal(Node node, Vector2 screen, Camera? camera)
    {
        RayAt(screen, camera).TryHitPlane(node, out Vector2 local);
        return local;
    }

    extension(Node node)
    {
        /// <summary>The camera that shows the node: its canvas's, else the first that sees its layer. Null on an overlay.</summary>
        public Camera? ViewCamera => node.GetAbove<Canvas>() is { } canvas ? canvas.ViewCamera : Camera.FirstThatSees(node.Layer);

        public Vector2 ScreenPosition => ToScreen(node.Position, node.ViewCamera);

        /// <summary>The middle of its rectangle, or its position, on the screen.</summary>
        public Vector2 ScreenCenter => ToScreen(node.ToWorld((node.Rect?.Area.Center ?? default).WithZ()), node.ViewCamera);

        /// <summary>Where a box of the node's own space lies on the screen.</summary>
        public Box OnScreen(Box area)
        {
            Camera? camera = node.ViewCamera;
            return Box.Between(ToScreen(node.ToWorld(area.Min.WithZ()), camera), ToScreen(node.ToWorld(area.Max.WithZ()), camera));
        }

        /// <summary>The place on this node's plane, in its own space, that lies under a place of the screen.</summary>
        public Vector2 ScreenToLocal(Vector2 screen) => ToLocal(node, screen, node.ViewCamera);

        /// <summary>Like <c>ScreenToLocal</c>, as a place of the world. With <c>ScreenPosition</c> it leads from any camera to any other.</summary>
        public Vector3 ScreenToWorld(Vector2 screen) => node.ToWorld(node.ScreenToLocal(screen).WithZ());
    }
}
