namespace Tirro.Model;

/// <summary>
/// Filters songs by vocals; PlayPageData writes these names lowercased into URLs, so renaming one
/// breaks existing links.
/// </summary>
public enum VocalsMode
{
    All,
    VocalsOnly,
    NoVocalsOnly,
}
