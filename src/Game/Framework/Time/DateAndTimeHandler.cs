namespace Tavrel;

/// <summary>Announces when the local or the UTC day changes, and keeps the server time moving between server answers.</summary>
public sealed partial class DateAndTimeHandler
{
    /// <summary>Which way the clock left the day.</summary>
    public enum DayChange { Future, Past }
}
