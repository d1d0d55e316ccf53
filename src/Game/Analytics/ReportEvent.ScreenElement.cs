/*
 * Builds the type and name pairs that identify screen parts in reports; each access or call
 * creates a new record, and records with equal texts compare as equal.
 */
namespace RibbonRoom;

public static partial class ReportEvents
{
    /// <summary>A part of the screen that is reported when it appears.</summary>
    public sealed partial record ScreenElement(string Type, string Name)
    {
        public const string ScrollableType = "scrollable";

        public static ScreenElement SpecialTaskIcon => new(ScrollableType, "special_task_icon");

        public static ScreenElement BoardMetaTaskIcon => new(ScrollableType, "meta_task_icon");

        /// <summary>
        /// For example, the name "spring" gives "mini_board_spring".
        /// </summary>
        public static ScreenElement CreateMiniBoardOfferIcon(string name) => new(ScrollableType, $"mini_board_{name}");

        public static ScreenElement CreateFloatingTextElement(string name) => new("floating_text", name);
    }
}
