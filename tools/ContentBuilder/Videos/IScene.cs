namespace ContentBuilder.Videos;

/// <summary>Something that is filmed.</summary>
internal interface IScene
{
    Picture Now(double second);
}
