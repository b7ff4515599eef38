namespace Tidewarden.Client;

/// <summary>Where a load of several steps says how far it is.</summary>
public interface ILoadProgress
{
    void SetupSubStepNum(int num);

    void MoveSubStep(string description);
}
