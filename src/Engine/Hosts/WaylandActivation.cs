/*
 * Asks the Wayland compositor to activate a window, speaking the xdg_activation_v1 protocol over
 * the connection that SDL has opened. TryRaise takes display and surface from SDL, lists the
 * compositor's globals on a private event queue, and has OnGlobal note the number of the
 * activation object. Activate then binds that object, sends the token with the surface, and
 * destroys the object again. The display and the surface remain SDL's, while the wrapper, registry
 * and queue made here are released before TryRaise returns.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Brings a window to the front on Wayland, where that takes a token from the program in which the user has
/// just clicked. SDL accepts such a token only for a window that it shows for the first time, so this asks the
/// compositor itself.</summary>
internal static unsafe partial class WaylandActivation
{
    private const string Library = "libwayland-client.so.0";

    // Requests are numbered in the order of their protocol.
    private const uint DisplayGetRegistry = 1;
    private const uint RegistryBind = 0;
    private const uint ActivationDestroy = 0;
    /// <summary>
    /// The number is also the index in the methods array in Activate: destroy is 0,
    /// get_activation_token 1 and activate 2. The two must stay in step.
    /// </summary>
    private const uint ActivationActivate = 2;

    /// <summary>
    /// The compiler puts a zero byte behind a UTF-8 literal, outside its length, so a pinned
    /// pointer to it also serves as a C string.
    /// </summary>
    private static ReadOnlySpan<byte> ActivationName => "xdg_activation_v1"u8;

    /// <summary>Description of a request, as the library lays it out.</summary>
    private struct Message
    {
        public byte* Name;
        public byte* Signature;
        /// <summary>
        /// One entry for each argument in the signature, null where no interface is given.
        /// </summary>
        public nint* Types;
    }

    /// <summary>Description of an object, as the library lays it out.</summary>
    private struct Interface
    {
        /// <summary>
        /// The library reads these fields by their offsets, so their order and types must not
        /// change.
        /// </summary>
        public byte* Name;
        public int Version;
        public int MethodCount;
        public Message* Methods;
        public int EventCount;
        public Message* Events;
    }

    /// <summary>Brings the window to the front. Returns false if there is no token, if the window isn't on Wayland, or
    /// if the compositor doesn't support this.</summary>
    public static bool TryRaise(SDL_Window* window, string token)
    {
        var properties = SDL_GetWindowProperties(window);
        // Both pointers are 0 if SDL runs on another video driver, and the method then ends before
        // it calls the Wayland library.
        var display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_WAYLAND_DISPLAY_POINTER, 0);
        var surface = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_WAYLAND_SURFACE_POINTER, 0);
        if (token.Length == 0 || display == 0 || surface == 0)
            return false;
        // With a queue of its own, nothing that is meant for SDL is dispatched here.
        var queue = wl_display_create_queue(display);
        // An object made through the wrapper starts out on the wrapper's queue. Setting the queue
        // on the display itself would redirect SDL's events too.
        var wrapper = wl_proxy_create_wrapper(display);
        wl_proxy_set_queue(wrapper, queue);
        // Holds the place of the new object's id, which the library fills in.
        nint newId = 0;
        var registry = wl_proxy_marshal_array_constructor(
            wrapper, DisplayGetRegistry, &newId,
            NativeLibrary.GetExport(NativeLibrary.Load(Library), "wl_registry_interface"));
        wl_proxy_wrapper_destroy(wrapper);
        var activationNumber = 0u;
        // The library calls these by position, so they stand in the order of the registry's
        // events: global, then global_remove. The table is on the stack, so events may be
        // dispatched only while this method runs.
        var listener = stackalloc nint[]
        {
            (nint)(delegate* unmanaged[Cdecl]<uint*, nint, uint, byte*, uint, void>)&OnGlobal,
            (nint)(delegate* unmanaged[Cdecl]<uint*, nint, uint, void>)&OnGlobalRemoved,
        };
        wl_proxy_add_listener(registry, listener, &activationNumber);
        // Waits until the compositor has answered all earlier requests. By then it has announced
        // its globals, and OnGlobal has run for each; a number that is still 0 means that there is
        // no activation object.
        wl_display_roundtrip_queue(display, queue);
        if (activationNumber != 0)
            Activate(registry, activationNumber, token, surface);
        wl_proxy_destroy(registry);
        // Requests are only buffered until now. Without this, the activation could wait until
        // something else flushes the connection.
        wl_display_flush(display);
        wl_event_queue_destroy(queue);
        // True means that the request was sent. The protocol has no reply to it, so the compositor
        // may still leave the window where it is.
        return activationNumber != 0;
    }

    /// <summary>
    /// Describes the protocol by hand, in stack memory and pinned strings. The new proxy refers to
    /// that description, so it must be destroyed before this method returns.
    /// </summary>
    private static void Activate(nint registry, uint activationNumber, string token, nint surface)
    {
        // Two null entries are enough for the longest signature, "so", which has two arguments.
        var noTypes = stackalloc nint[2];
        fixed (byte* name = ActivationName, destroy = "destroy"u8, getToken = "get_activation_token"u8,
            activate = "activate"u8, none = "\0"u8, newObject = "n"u8, textAndObject = "so"u8,
            tokenText = Encoding.UTF8.GetBytes(token + '\0'))
        {
            var methods = stackalloc Message[]
            {
                new() { Name = destroy, Signature = none, Types = noTypes },
                new() { Name = getToken, Signature = newObject, Types = noTypes },
                new() { Name = activate, Signature = textAndObject, Types = noTypes },
            };
            Interface description = new() { Name = name, Version = 1, MethodCount = 3, Methods = methods };
            // The arguments of bind: the global's number, the interface's name, version 1, and the
            // place for the new id.
            var bindArguments = stackalloc nint[] { (nint)activationNumber, (nint)name, 1, 0 };
            var activation = wl_proxy_marshal_array_constructor_versioned(
                registry, RegistryBind, bindArguments, &description, 1);
            var activateArguments = stackalloc nint[] { (nint)tokenText, surface };
            wl_proxy_marshal_array(activation, ActivationActivate, activateArguments);
            // This request frees the compositor's object; the call after it frees the proxy on
            // this side.
            wl_proxy_marshal_array(activation, ActivationDestroy, null);
            wl_proxy_destroy(activation);
        }
    }

    /// <summary>
    /// Runs inside the roundtrip in TryRaise, once for each global. The first argument is the
    /// address of that method's local variable, handed over with the listener.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnGlobal(uint* activation, nint registry, uint number, byte* name, uint version)
    {
        if (MemoryMarshal.CreateReadOnlySpanFromNullTerminated(name).SequenceEqual(ActivationName))
            *activation = number;
    }

    /// <summary>
    /// Does nothing, but its place in the table must be filled, since the library calls whatever
    /// stands there.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnGlobalRemoved(uint* activation, nint registry, uint number) { }

    [LibraryImport(Library)]
    private static partial nint wl_display_create_queue(nint display);

    [LibraryImport(Library)]
    private static partial int wl_display_roundtrip_queue(nint display, nint queue);

    [LibraryImport(Library)]
    private static partial int wl_display_flush(nint display);

    [LibraryImport(Library)]
    private static partial void wl_event_queue_destroy(nint queue);

    [LibraryImport(Library)]
    private static partial nint wl_proxy_create_wrapper(nint proxy);

    [LibraryImport(Library)]
    private static partial void wl_proxy_wrapper_destroy(nint wrapper);

    [LibraryImport(Library)]
    private static partial void wl_proxy_set_queue(nint proxy, nint queue);

    [LibraryImport(Library)]
    private static partial int wl_proxy_add_listener(nint proxy, nint* listener, uint* data);

    /// <summary>
    /// Each argument is as wide as a pointer, so numbers, strings and objects all fit into an array
    /// of nint.
    /// </summary>
    [LibraryImport(Library)]
    private static partial void wl_proxy_marshal_array(nint proxy, uint request, nint* arguments);

    [LibraryImport(Library)]
    private static partial nint wl_proxy_marshal_array_constructor(
        nint proxy, uint request, nint* arguments, nint description);

    [LibraryImport(Library)]
    private static partial nint wl_proxy_marshal_array_constructor_versioned(
        nint proxy, uint request, nint* arguments, Interface* description, uint version);

    [LibraryImport(Library)]
    private static partial void wl_proxy_destroy(nint proxy);
}
