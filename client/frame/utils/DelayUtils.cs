namespace Tidewarden.Client;

/// <summary>Routines that do something later. The caller starts them.</summary>
public static class DelayUtils
{
    extension(Utils)
    {
        public static IEnumerator DelayInvoke(Action? action, float seconds)
        {
            yield return Wait.Seconds(seconds);
            action?.Invoke();
        }

        /// <summary>After whole seconds from <paramref name="min"/> up to but without <paramref name="max"/>.</summary>
        public static IEnumerator RandomDelayInvoke(Action? action, int min, int max) =>
            Utils.DelayInvoke(action, Chance.Show.Range(min, max));

        /// <summary>The same wait, then the routine to its end.</summary>
        public static IEnumerator RandomDelayInvoke(IEnumerator routine, int min, int max)
        {
            yield return Wait.Seconds(Chance.Show.Range(min, max));
            yield return routine;
        }

        /// <summary>Calls back once a frame with the part of the duration that has passed, and at last with exactly 1.</summary>
        public static IEnumerator CallbackTimer(float duration, Action<float> callback)
        {
            float elapsed = 0;
            while (elapsed < duration)
            {
                callback(elapsed / duration);
                elapsed += Time.Delta;
                yield return null;
            }
            callback(1);
        }
    }
}
