using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Asks PulseAudio by its own library what the sound goes to. SDL takes for granted that there is a device,
/// and ends the process where there is none; and it can't tell the silent one by which the server stands in for all
/// that are missing.</summary>
internal static unsafe partial class PulseServer
{
    public enum Output
    {
        /// <summary>There is no such server, or no such library.</summary>
        Unknown,

        Missing,
        Silent,
        Audible,
    }

    private const string Library = "libpulse.so.0";

    /// <summary>In all languages, and of all servers that speak like this one.</summary>
    private const string NullSinkName = "auto_null";

    /// <summary>Puts that one in the place of the last device that goes.</summary>
    private const string AlwaysSinkModule = "module-always-sink";

    /// <summary>A server that isn't there is not begun.</summary>
    private const int NoAutospawn = 1;

    /// <summary>State of a connection: this one answers, and from the next on none does.</summary>
    private const int ConnectionReady = 4;

    /// <summary>State of a question: it is answered.</summary>
    private const int OperationDone = 1;

    public static Output Query(string program)
    {
        var answer = Output.Unknown;
        var place = &answer;
        Query(program, connection => pa_context_get_sink_info_by_name(connection, 0, &OnSink, place));
        return answer;
    }

    /// <summary>Servers come with what keeps the last device from going without another. Some are set up without; it
    /// stays with them, for others may count on it by then.</summary>
    public static void EnsureAlwaysSink(string program)
    {
        var isKept = false;
        var place = &isKept;
        if (Query(program, connection => pa_context_get_module_info_list(connection, &OnModule, place)) && !isKept)
            Query(program, static connection => pa_context_load_module(connection, AlwaysSinkModule, "", 0, 0));
    }

    /// <summary>False if nobody has answered.</summary>
    private static bool Query(string program, Func<nint, nint> put)
    {
        try
        {
            var loop = pa_mainloop_new();
            var connection = pa_context_new(pa_mainloop_get_api(loop), program);
            var (question, isAnswered) = ((nint)0, false);
            if (pa_context_connect(connection, 0, NoAutospawn, 0) >= 0)
            {
                while (!isAnswered && pa_context_get_state(connection) is <= ConnectionReady and var state)
                {
                    if (question == 0 && state == ConnectionReady)
                        question = put(connection);
                    if (pa_mainloop_iterate(loop, 1, 0) < 0)
                        break;
                    isAnswered = question != 0 && pa_operation_get_state(question) == OperationDone;
                }
            }

            if (question != 0)
                pa_operation_unref(question);
            pa_context_disconnect(connection);
            pa_context_unref(connection);
            pa_mainloop_free(loop);
            return isAnswered;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    /// <param name="output">Its name comes first. None at the end, or if there is none.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnSink(nint connection, nint* output, int isLast, Output* answer)
    {
        if (*answer == Output.Unknown)
        {
            *answer = output is null ? Output.Missing
                : Marshal.PtrToStringUTF8(*output) == NullSinkName ? Output.Silent : Output.Audible;
        }
    }

    /// <param name="module">Its number comes first, then its name. None at the end.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnModule(nint connection, nint* module, int isLast, bool* isThere) =>
        *isThere |= module is not null && Marshal.PtrToStringUTF8(module[1]) == AlwaysSinkModule;

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_iterate(nint loop, int waits, nint result);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string program);

    [LibraryImport(Library)]
    private static partial int pa_context_connect(nint connection, nint server, int flags, nint start);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint connection);

    /// <param name="name">None for the one that plays.</param>
    [LibraryImport(Library)]
    private static partial nint pa_context_get_sink_info_by_name(
        nint connection, nint name, delegate* unmanaged[Cdecl]<nint, nint*, int, Output*, void> take, Output* answer);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_module_info_list(
        nint connection, delegate* unmanaged[Cdecl]<nint, nint*, int, bool*, void> take, bool* answer);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_load_module(
        nint connection, string name, string words, nint take, nint answer);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint connection);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint question);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint question);
}
