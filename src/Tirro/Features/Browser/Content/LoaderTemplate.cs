using System.Text.RegularExpressions;

namespace Tirro.Browser;

/// The page that stands in while one whose path matches takes long to load.
public readonly record struct LoaderTemplate(Regex Pattern, string Replacement);
