/*
 * Carries what happens on screens and in popups over the event bus, as small value types without
 * behaviour. Opening and closing, or starting and ending, share one event with a flag, so a
 * consumer must read the flag before it interprets the other values. ScreenElementShown takes its
 * element from the factories of ScreenElement, which fix the type and name texts.
 */
namespace RibbonRoom.AnalyticsEvents;

public record struct SplashScreenOpened : IBusEvent;

/// <summary>
/// IsClosed tells which of the two moments is meant. PopupDetail is an empty text, not null, when
/// the sender leaves it out.
/// </summary>
public record struct PopupOpenedOrClosed(
    bool IsClosed,
    string PopupName,
    long OpenDurationMs,
    int MaxScrollPercent,
    string OpenReason,
    string PopupDetail = ""
) : IBusEvent;

public record struct PopupQuestionAnswered(string PopUpName, string Response) : IBusEvent;

public record struct PopupSequenceStateChanged(PopupSequenceState NewState, int OpenedPopupCount, string CurrentPopupName) : IBusEvent;

public record struct BoardEntered(string BoardType) : IBusEvent;

public record struct ScreenLoadFinished(long DurationMs) : IBusEvent;

public record struct ScreenViewed(string ScreenName) : IBusEvent;

public record struct ScreenTapped(string TappedElementType, int ItemSetId) : IBusEvent;

/// <summary>
/// IsInputBlocked separates the start of a block from its end, and Reason says what it was about.
/// </summary>
public record struct LongInputBlockStartedOrEnded(string Reason, bool IsInputBlocked) : IBusEvent;

public record struct ScreenElementShown(ScreenElement Element) : IBusEvent;

/// <summary>A part of the screen, such as an icon, whose appearance is reported.</summary>
public sealed partial record ScreenElement(string Type, string Name)
{
    public const string TaskStripIconType = "scrollable";

    public static ScreenElement SpecialTaskIcon => new(TaskStripIconType, "special_task_icon");

    public static ScreenElement MakeoverTaskIcon => new(TaskStripIconType, "meta_task_icon");

    public static ScreenElement CreateMiniBoardIconElement(string name) => new(TaskStripIconType, $"mini_board_{name}");

    public static ScreenElement CreateFloatingTextElement(string name) => new("floating_text", name);
}
