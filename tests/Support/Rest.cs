namespace Support;

public static class Rest
{
    extension(HeadlessHost host)
    {
        /// <summary>Whether a window would sleep now.</summary>
        public bool IsAtRest => host.Stage.FramePacing.FindSleepSeconds() > 0;
    }
}
