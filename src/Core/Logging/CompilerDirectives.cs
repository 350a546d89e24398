namespace Orvo.Core;

/// <summary>The compiler directives of this build, for checks at run time.</summary>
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

    // There are no versions for phones.
    public static bool ENGINE_ANDROID => false;

    public static bool ENGINE_IOS => false;
}
