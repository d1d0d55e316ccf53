/*
 * Describes a reported part of the screen as a type and a name, with ready-made elements and
 * factory methods so that the texts are put together in one place.
 */
namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    /// <summary>A part of the screen, such as an icon, whose appearance is reported.</summary>
    public sealed partial record ScreenElement(string Type, string Name)
    {
        public const string TaskStripIconType = "scrollable";

        public static ScreenElement SpecialTaskIcon => new(TaskStripIconType, "special_task_icon");

        public static ScreenElement MakeoverTaskIcon => new(TaskStripIconType, "meta_task_icon");

        /// <summary>
        /// The prefix keeps mini boards apart from the fixed icons of the same type: "farm" becomes
        /// "mini_board_farm".
        /// </summary>
        public static ScreenElement CreateMiniBoardIconElement(string name) => new(TaskStripIconType, $"mini_board_{name}");

        public static ScreenElement CreateFloatingTextElement(string name) => new("floating_text", name);
    }
}
