namespace Tidewarden.Client;

/// <summary>Holds for a <c>using</c> in a routine: <c>using Hold hold = Hold.Input();</c> is given back however the routine ends.</summary>
public static class GameHolds
{
    extension(Hold)
    {
        /// <summary>Nothing answers a touch or the back key.</summary>
        public static Hold Input() => GameStateUtils.HoldInput();

        /// <summary>No manager shows a pop-up or a notice, and the camera cannot be swiped.</summary>
        public static Hold Content() => GameStateUtils.HoldContent();

        /// <summary>The loading indicator shows, and input is off.</summary>
        public static Hold Loading() => GameStateUtils.HoldLoading();
    }
}
