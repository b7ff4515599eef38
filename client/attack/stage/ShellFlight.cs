namespace Tidewarden.Client;

/// <summary>The arc on which a shell comes down on its goal, under <see cref="Force"/> alone.</summary>
public readonly record struct ShellFlight(Vector3 Velocity, float RiseTime, float FlyTime)
{
    public static readonly Vector3 Force = new(0, -35, 0);

    private const float OverGoal = 3, OverStart = 2;

    public float HalfwayDown => RiseTime + (FlyTime - RiseTime) * 0.5f;

    public static ShellFlight Between(Vector3 start, Vector3 goal)
    {
        float apex = Math.Max(goal.Y + OverGoal, start.Y + OverStart);
        float riseTime = MathF.Sqrt(2 * (start.Y - apex) / Force.Y);
        float flyTime = riseTime + MathF.Sqrt(2 * Math.Max(apex - goal.Y, 0) / -Force.Y);
        return new ShellFlight(((goal - start) / flyTime) with { Y = 2 * (apex - start.Y) / riseTime }, riseTime, flyTime);
    }

    /// <summary>The velocity with which a blocked shell leaves: away from the building, and upwards by 70 degrees at most.</summary>
    public static Vector3 Bounce(Vector3 fromBuilding, Vector3 velocity)
    {
        const float Tan70 = 2.7474773f;
        Vector3 away = fromBuilding with { Y = Math.Min(fromBuilding.Y, new Vector2(fromBuilding.X, fromBuilding.Z).Length() * Tan70) };
        return (away == Vector3.Zero ? away : Vector3.Normalize(away)) * velocity.Length() * 0.6f - velocity * 0.1f;
    }
}
