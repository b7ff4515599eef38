namespace Tidewarden.Engine;

/// <summary>
/// A field or property that templates fill and copies take over. In a template "_feedButton" and "FeedButton" are "feedButton".
/// One of a reference type that may not be null must be filled, unless it has a value of its own.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class BoundAttribute : Attribute;
