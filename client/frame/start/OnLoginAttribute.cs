namespace Tidewarden.Client;

/// <summary>
/// Marks a static method that is called at a step of every login. It may ask for the login reply (a <see cref="JsonNode"/>) and,
/// in stages 3 and 5, for the <see cref="ILoadProgress"/>. If it returns a routine's steps, the steps that are waited for wait for
/// them, and the others run them in the scene (<see cref="LoginHooks.Start"/>).
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OnLoginAttribute(LoginStep step) : Attribute
{
    public LoginStep Step => step;
}
