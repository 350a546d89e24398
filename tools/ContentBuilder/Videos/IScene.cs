namespace ContentBuilder.Videos;

/// <summary>Something that can be filmed.</summary>
internal interface IScene
{
    /// <summary>Returns what is seen at this time.</summary>
    Picture Now(double second);
}
