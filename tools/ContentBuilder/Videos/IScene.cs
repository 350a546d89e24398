namespace ContentBuilder.Videos;

/// Something that is filmed.
internal interface IScene
{
    Picture Now(double second);
}
