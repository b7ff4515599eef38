namespace Tidewarden.Client;

public static class SizeAdaptive
{
    /// <summary>
    /// Shrinks the chosen parts of a vector for a screen narrower than 2:3; with <paramref name="matchWidth"/> a wider one grows them.
    /// </summary>
    public static Vector3 Vec3Change(Vector3 parameter, bool changeX, bool changeY, bool changeZ, bool matchWidth)
    {
        Vector2 screen = Utils.GetResolution();
        float ratio = screen.X / screen.Y / (2f / 3);
        bool changes = ratio < 1 || matchWidth;
        if (!changes) return parameter;
        return parameter * new Vector3(changeX ? ratio : 1, changeY ? ratio : 1, changeZ ? ratio : 1);
    }
}
