namespace Tidewarden.Client;

/// <summary>How far one stage of the login is: by its steps and their sub-steps, or by a share that it is told.</summary>
public sealed class LoginStatusProgressDetail(int todoListLength) : ILoadProgress
{
    private int _currentStep = -1;
    private int _subStepNum;
    private int _currentSubStep;
    private float _percentage = -1;
    private string _detailDescription = "";

    public bool IsAnyUpdate
    {
        get;
        set
        {
            field = value;
            if (value && Debug.enabled && _detailDescription != "")
                Debug.Log("[LoginStatusProgressDetail] Update current detail description = " + _detailDescription);
        }
    }

    /// <summary>"(33%)"; empty before the stage has begun. The steps' names are for the log alone.</summary>
    public string Content
    {
        get
        {
            if ((todoListLength < 1 || _currentStep < 0) && _percentage < 0) return "";
            _detailDescription = "";
            if (_percentage >= 0) return $"({MathF.Floor(_percentage * 100)}%)";
            float withinStep = _subStepNum >= 1 && _currentSubStep >= 1 ? _currentSubStep * 100f / _subStepNum / todoListLength : 0;
            return $"({Math.Min(100, MathF.Floor(_currentStep * 100f / todoListLength + withinStep))}%)";
        }
    }

    public void MoveStep(string description)
    {
        _currentStep++;
        _currentSubStep = -1;
        _detailDescription = description;
        IsAnyUpdate = true;
    }

    public void SetupSubStepNum(int num)
    {
        _subStepNum = num;
        _currentSubStep = -1;
    }

    public void MoveSubStep(string description)
    {
        _currentSubStep++;
        if (!string.IsNullOrEmpty(description)) _detailDescription = description;
        IsAnyUpdate = true;
    }

    public void SetPercentage(float share)
    {
        _percentage = share;
        IsAnyUpdate = true;
    }

    public void ResetUpdateFlag() => IsAnyUpdate = false;
}
