namespace Tidewarden.Client;

/// <summary>Recruiting new players.</summary>
public sealed class RecruitmentMgr : ComponentSingleton<RecruitmentMgr>;
