namespace Support;

public static class RestExtension
{
    extension(HeadlessHost host)
    {
        /// <summary>Whether the frame loop would sleep now, since nothing moves.</summary>
        public bool IsAtRest => host.Stage.FramePacing.PlanSleep() > 0;
    }
}
