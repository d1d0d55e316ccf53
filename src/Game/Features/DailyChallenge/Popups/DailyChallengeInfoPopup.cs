/*
 * Fills the explanation labels and emblems for either the day or the week. Both entry points end
 * in ShowChallengeInfo, which takes theme and emblem from the day in both cases and lets only the
 * text table differ.
 */
namespace RibbonRoom;

/// <summary>Explains the day's challenge or the rewards of the week with pictures.</summary>
public sealed class DailyChallengeInfoPopup : BasePopup
{
    public DailyChallengeThemedViewParts Theme = null!;
    public List<Node> NodesToReveal = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> ChallengeEmblems = [];

    public override string GetNameForAnalytics() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool IgnoresBackgroundClicks() => false;

    public void Initialize(DailyChallengeDayHandler day)
    {
        TitleText!.Text = Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(day.ID, "key_daily_challenge_main_popup_title");
        ShowChallengeInfo(day, day.ID);
    }

    /// <summary>
    /// The day must have a week handler here, since its ID selects the texts.
    /// </summary>
    public void InitializeForWeekRewards(DailyChallengeDayHandler day) => ShowChallengeInfo(day, day.WeekHandler!.ID);

    private void ShowChallengeInfo(DailyChallengeDayHandler day, int textTableId)
    {
        day.Content.ApplyTheme(Theme);
        // The label at place 0 gets key_info_popup_0, so the order of the list must match the
        // numbering of the keys.
        foreach (var (index, text) in TutorialTexts.Index())
            text.Text = Localizer.Instance.GetLocalizedStringFromDailyChallengeTable(textTableId, $"key_info_popup_{index}");
        ChallengeEmblems.ForEach(picture => picture.Sprite = Sprite.Get(day.Content.Emblem));
        // Comes after the loop, because the common size depends on the final texts.
        Label.EqualizeFontSizes(TutorialTexts);
        ShowPartsOneByOne(NodesToReveal).FireAndForget();
    }
}
