namespace Orvo.Core;

/// <summary>The switches of this build, for code that branches on them while it runs.</summary>
public class CompilerDirectives
{
    public static bool ENGINE_EDITOR =>
#if ENGINE_EDITOR
        true;
#else
        false;
#endif

    public static bool DEVELOPMENT_BUILD =>
#if DEVELOPMENT_BUILD
        true;
#else
        false;
#endif

    public static bool ENGINE_ANDROID => false;

    public static bool ENGINE_IOS => false;
}
