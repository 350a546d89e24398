using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Modules.CloudWorkflows;

/// <summary>Converts values to the texts that the server's flows compare.</summary>
internal static class WorkflowText
{
    [return: NotNullIfNotNull(nameof(value))]
    public static string? From(object? value) =>
        value is null ? null : Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";
}
