namespace Tidewarden.Client;

/// <summary>The argument of <see cref="EventNames.OnSelectedPageChange"/>.</summary>
public record SelectPageChangeParam(int SelectedPage, SelectPageChangeSceneType Type);

/// <summary>What caused a change of page.</summary>
public enum SelectPageChangeSceneType { None = -1, NavigaionTab }
