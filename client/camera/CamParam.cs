namespace Tidewarden.Client;

/// <summary>One change of view: a move, curtains behind which the cameras are switched, and another move.</summary>
public class CamParam(CameraStatus finalStatus = CameraStatus.Disable)
{
    /// <summary>The triggers that lead out of this view again.</summary>
    public IReadOnlyList<string> ResetTrigger { get; protected init; } = [];

    public AnimHandler AnimPre { get; protected init; } = new();

    public bool PlayLeaf { get; protected init; }

    public bool PlayCloud { get; protected init; }

    /// <summary>Its index also says which cameras are on afterwards.</summary>
    public AnimHandler AnimAfter { get; protected init; } = new();

    public CameraStatus FinalStatus { get; protected init; } = finalStatus;

    public Action? callback { get; set; }

    /// <summary>A trigger for the animator of one of the rig's cameras.</summary>
    public class AnimHandler(int handleIndex = GameCamera.None, string trigger = "")
    {
        public int HandleIndex => handleIndex;

        public string Trigger => trigger;

        public virtual bool HasAnim => trigger != "";

        /// <summary>A routine: ends with the move's event, or with its clip if that has none.</summary>
        public virtual IEnumerator Play(IReadOnlyList<Animator> animators)
        {
            if (!HasAnim || animators.ElementAtOrDefault(handleIndex) is not { } animator) yield break;
            if (!animator.IsRunning) yield return null; // the rig's first move is asked for before its children wake up
            var events = animator.Node.Require<AnimEventTransmit>();
            bool arrived = false;
            void Arrive() => arrived = true;

            events.callBack += Arrive;
            try
            {
                animator.SetTrigger(trigger);
                IOperation clip = animator.StateEnd();
                while (!arrived && !clip.IsDone) yield return null;
            }
            finally
            {
                events.callBack -= Arrive;
            }
        }
    }
}
