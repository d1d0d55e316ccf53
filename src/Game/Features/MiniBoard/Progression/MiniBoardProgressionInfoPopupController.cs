/*
 * After the base class has arranged the popup, narrows it to one explanation, enlarged at its
 * anchor and with matching text, if the event's config turns on a single source of items.
 */
namespace RibbonRoom;

/// <summary>Explains the doll's house, with only those ways in which furniture really comes.</summary>
public sealed class MiniBoardProgressionInfoPopupController : RecurringEventInfoPopup
{
    private const float ScaleAlone = 1.35f;

    public Node GainItemSpawnerInfoParent = null!;
    public Node GainItemTasksInfoParent = null!;

    protected override void ArrangeObjects()
    {
        base.ArrangeObjects();
        var config = ((MiniBoardProgressionHandler)Handler).ExtraConfig;
        // Both sources or neither: the base layout stays, with both explanations left as they are.
        if (config.UseSpawnerForItemGet == config.UseTasksForItemGet)
            return;
        var (shown, hidden, way) = config.UseSpawnerForItemGet
            ? (GainItemSpawnerInfoParent, GainItemTasksInfoParent, "spawner")
            : (GainItemTasksInfoParent, GainItemSpawnerInfoParent, "tasks");
        hidden.SetActive(false);
        shown.AnchoredPosition = Vector2.Zero;
        shown.SetScale(ScaleAlone);
        // With spawners as the source, the key is key_info_popup_0_spawner.
        TutorialTexts[0].Text = Handler.Text($"key_info_popup_0_{way}");
    }
}
