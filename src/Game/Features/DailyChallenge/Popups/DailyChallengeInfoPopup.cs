namespace RibbonRoom;

/// <summary>Explains the day's party, or the week's prizes, in a few pictures that come in one after the other.</summary>
public sealed class DailyChallengeInfoPopup : BasePopup
{
    public DailyChallengeTheme Look = null!;
    public List<Node> AnimateObjects = [];
    public List<Label> TutorialTexts = [];
    public List<Picture> Emblems = [];

    public override string GetName() => "feature_info" + (CurrentGame.IsBoardShown ? "board" : "meta");

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize(DailyChallengeDayHandler day)
    {
        TitleText!.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(day.ID, "key_daily_challenge_main_popup_title");
        Fill(day, day.ID);
    }

    public void InitializeWeek(DailyChallengeDayHandler day) => Fill(day, day.Week!.ID);

    private void Fill(DailyChallengeDayHandler day, int textsOf)
    {
        day.Concept.Dress(Look);
        foreach (var (index, text) in TutorialTexts.Index())
            text.Text = Localizer.Instance.GetLocalizedFromDailyChallengeTable(textsOf, $"key_info_popup_{index}");
        Emblems.ForEach(picture => picture.Sprite = Sprite.Get(day.Concept.Emblem));
        Label.Match(TutorialTexts);
        BringIn(AnimateObjects).Forget();
    }
}
