/*
 * Fills the event's info popup and, if exactly one furniture source is switched on, hides the
 * other explanation and shows the remaining one larger.
 */
namespace RibbonRoom;

/// <summary>Explains the doll's house and the sources of furniture that are switched on in the configuration.</summary>
public sealed class MiniBoardProgressionInfoPopup : RecurringEventInfoPopup
{
    private const float ScaleOfSingleExplanation = 1.35f;

    public Node SpawnerExplanation = null!;
    public Node TasksExplanation = null!;

    protected override void FillTextsAndPictures()
    {
        base.FillTextsAndPictures();
        var config = ((MiniBoardProgressionHandler)Handler).RoomsAndItemsConfig;
        // True only if the two switches differ. With both on or both off, the method returns and
        // the layout stays as the base class left it.
        var hasSingleSource = config.UseSpawnerForItemGet != config.UseTasksForItemGet;
        if (!hasSingleSource)
            return;
        var (shownInfo, hiddenInfo, source) = config.UseSpawnerForItemGet
            ? (SpawnerExplanation, TasksExplanation, "spawner")
            : (TasksExplanation, SpawnerExplanation, "tasks");
        hiddenInfo.SetActive(false);
        shownInfo.AnchoredPosition = Vector2.Zero;
        shownInfo.SetScale(ScaleOfSingleExplanation);
        // The key ends with the active source, for example key_info_popup_0_tasks.
        TutorialTexts[0].Text = Handler.GetEventText($"key_info_popup_0_{source}");
    }
}
