namespace Support;

public static class Rest
{
    extension(HeadlessHost host)
    {
        /// <summary>Whether a window would sleep now, because nothing moves.</summary>
        public bool IsAtRest => host.Stage.FramePacing.FindSleepSeconds() > 0;
    }
}
