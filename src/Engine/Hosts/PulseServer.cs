using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Asks PulseAudio, through its own library, where the sound goes. SDL takes for granted that there is a
/// device and ends the process if there is none, and it can't recognise the silent output by which the server replaces
/// a missing one.</summary>
internal static unsafe partial class PulseServer
{
    /// <summary>The kind of device on which PulseAudio plays.</summary>
    public enum Output
    {
        /// <summary>There is no PulseAudio server, or no library for it.</summary>
        Unknown,

        /// <summary>The server has no output.</summary>
        Missing,
        /// <summary>The server has only its silent output, since there is no device.</summary>
        Silent,
        Audible,
    }

    private const string Library = "libpulse.so.0";

    /// <summary>Name of the silent output, in all languages and on all servers with this protocol.</summary>
    private const string NullSinkName = "auto_null";

    /// <summary>The name of the server's module that adds the silent output when the last device is removed.</summary>
    private const string AlwaysSinkModule = "module-always-sink";

    /// <summary>Flag for a connection: a missing server is not started.</summary>
    private const int NoAutospawn = 1;

    /// <summary>State of a connection that is ready. Higher ones mean that it has failed or ended.</summary>
    private const int ConnectionReady = 4;

    /// <summary>State of an operation that is done.</summary>
    private const int OperationDone = 1;

    /// <summary>Asks the server on which kind of device it plays.</summary>
    /// <param name="program">The name by which the server knows this program.</param>
    public static Output Query(string program)
    {
        var answer = Output.Unknown;
        var answerPointer = &answer;
        Query(program, connection => pa_context_get_sink_info_by_name(connection, 0, &OnSink, answerPointer));
        return answer;
    }

    /// <summary>Loads the module for the silent output if the server runs without it. It stays loaded, since other
    /// programs may rely on it by then.</summary>
    public static void EnsureAlwaysSink(string program)
    {
        var isLoaded = false;
        var isLoadedPointer = &isLoaded;
        var isAnswered = Query(
            program, connection => pa_context_get_module_info_list(connection, &OnModule, isLoadedPointer));
        if (isAnswered && !isLoaded)
            Query(program, static connection => pa_context_load_module(connection, AlwaysSinkModule, "", 0, 0));
    }

    /// <summary>Connects to the server, starts an operation and waits until it is done. Returns false if there was no
    /// answer.</summary>
    private static bool Query(string program, Func<nint, nint> startOperation)
    {
        try
        {
            var loop = pa_mainloop_new();
            var connection = pa_context_new(pa_mainloop_get_api(loop), program);
            nint operation = 0;
            var isDone = false;
            if (pa_context_connect(connection, 0, NoAutospawn, 0) >= 0)
            {
                while (!isDone && pa_context_get_state(connection) is <= ConnectionReady and var state)
                {
                    if (operation == 0 && state == ConnectionReady)
                        operation = startOperation(connection);
                    if (pa_mainloop_iterate(loop, 1, 0) < 0)
                        break;
                    isDone = operation != 0 && pa_operation_get_state(operation) == OperationDone;
                }
            }

            if (operation != 0)
                pa_operation_unref(operation);
            pa_context_disconnect(connection);
            pa_context_unref(connection);
            pa_mainloop_free(loop);
            return isDone;
        }
        catch (DllNotFoundException)
        {
            return false;
        }
    }

    /// <param name="output">Begins with a pointer to its name. Null at the end of the list, or if there is no
    /// output.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnSink(nint connection, nint* output, int isLast, Output* answer)
    {
        if (*answer == Output.Unknown)
        {
            *answer = output is null ? Output.Missing
                : Marshal.PtrToStringUTF8(*output) == NullSinkName ? Output.Silent : Output.Audible;
        }
    }

    /// <param name="module">Begins with its index and a pointer to its name. Null at the end of the list.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnModule(nint connection, nint* module, int isLast, bool* isLoaded) =>
        *isLoaded |= module is not null && Marshal.PtrToStringUTF8(module[1]) == AlwaysSinkModule;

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

    /// <param name="name">Null for the default output.</param>
    [LibraryImport(Library)]
    private static partial nint pa_context_get_sink_info_by_name(
        nint connection, nint name, delegate* unmanaged[Cdecl]<nint, nint*, int, Output*, void> callback,
        Output* answer);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_module_info_list(
        nint connection, delegate* unmanaged[Cdecl]<nint, nint*, int, bool*, void> callback, bool* answer);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_load_module(
        nint connection, string name, string arguments, nint callback, nint answer);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint connection);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint connection);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);
}
