/*
 * Builds the type and name pairs that identify screen elements in reports. As a record, two values
 * with the same pair are equal.
 */
namespace RibbonRoom;

public static partial class ReportEvent
{
    /// <summary>Names a part of the screen whose appearance is reported.</summary>
    public sealed partial record ElementShownObjects(string Type, string Name)
    {
        public const string ScrollableKey = "scrollable";

        public static ElementShownObjects SpecialTaskIcon => new(ScrollableKey, "special_task_icon");

        public static ElementShownObjects BoardMetaTaskIcon => new(ScrollableKey, "meta_task_icon");

        /// <summary>
        /// The name becomes part of the reported text: "x" gives "mini_board_x".
        /// </summary>
        public static ElementShownObjects MiniBoardEventOfferIcon(string name) => new(ScrollableKey, $"mini_board_{name}");

        public static ElementShownObjects GetFloatingText(string name) => new("floating_text", name);
    }
}
