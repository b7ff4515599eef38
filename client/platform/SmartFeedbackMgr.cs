namespace Tidewarden.Client;

/// <summary>Questions to the support and their answers.</summary>
public sealed class SmartFeedbackMgr : ComponentSingleton<SmartFeedbackMgr>;
