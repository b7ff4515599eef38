using System.Reflection;

namespace Tidewarden.Client;

/// <summary>
/// Marks a window in which nothing can be done once its activity's time has run out. It then closes by itself, and a tip says why.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class EndsWithAttribute(string activity) : Attribute
{
    private static int s_overdue;

    /// <summary>A window of an activity that is over waits for what is under way. Nothing more should be paid for it.</summary>
    internal static bool IsAnyOverdue => s_overdue > 0;

    /// <summary>A routine. What is under way comes to its end first: an answer, a draw, a payment.</summary>
    internal static IEnumerator CloseWindows(string activity)
    {
        UIWin[] windows = WindowsOf(activity);
        s_overdue++;
        try
        {
            while (windows.Length > 0 && (!GameStateMgr.Instance.InputEnabled || PayController.IsBusy))
            {
                yield return null;
                windows = WindowsOf(activity);
            }
        }
        finally
        {
            s_overdue--;
        }

        QuickBuyProp.HideFor(activity);
        if (windows.Length == 0) yield break;
        foreach (UIWin window in windows) window.Close();
        ActivityCenterMgr.Instance.ShowActFinishTip(activity);
    }

    private static UIWin[] WindowsOf(string activity) =>
        [.. UIManager.Instance.OpenWins.Where(window => ActivityOf(window) == activity)];

    private static string? ActivityOf(UIWin window) =>
        window is IServesActivity shared ? shared.Activity : window.GetType().GetCustomAttribute<EndsWithAttribute>()?.Activity;

    private string Activity => activity;
}

/// <summary>A window that several activities share. It closes with the one for which it is open.</summary>
public interface IServesActivity
{
    string? Activity { get; }
}
