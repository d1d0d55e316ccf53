/// <summary>Events of debug options. Each is defined next to its option.</summary>
public static partial class DebugEvents;
