/*
 * Each tap on a star saves the rating at once, so closing adds only the request count. Initialize
 * must run before the popup is used, because it wires the stars and stores the task count that
 * OnCloseClicked hands to the player's record. A tap goes through SelectStars to ShowLitStars,
 * which pairs LitStars and CustomersReactingToStars by index, so both lists need the same order.
 */
namespace RibbonRoom;

/// <summary>
/// Asks the player to rate the game with up to five stars. The popup shows customers as a jury, and each star makes one of them happy.
/// </summary>
public sealed class RateUsPopup : BasePopup
{
    public List<Button> StarButtons = [];
    public List<Node> LitStars = [];
    public List<Figure> CustomersReactingToStars = [];
    public Label ThanksText = null!;
    public Node DoneButton = null!;
    public Node ReviewPageButton = null!;

    private int _completedTaskCount;

    public override string GetNameForAnalytics() => "review";

    public void Initialize(int completedTaskCount)
    {
        _completedTaskCount = completedTaskCount;
        foreach (var (place, star) in StarButtons.Index())
            star.Clicked += () => SelectStars(place + 1);
        DoneButton.SetActive(false);
        ReviewPageButton.SetActive(false);
        EventBus<AnalyticsEvents.RateUsPopupShown>.Raise(new(completedTaskCount));
    }

    public void OnReviewPageClicked()
    {
        Device.OpenUrl(BuildConfig.Instance.ReviewUrl);
        // Leaves through OnCloseClicked rather than Close, so that a visit to the review page is
        // counted as a request too.
        OnCloseClicked();
    }

    public override void OnCloseClicked()
    {
        CurrentGame.Player!.IncreaseReviewRequestCount(_completedTaskCount);
        Close();
    }

    private void SelectStars(int starCount)
    {
        CurrentGame.Player!.ReviewStars = starCount;
        EventRaiser.RequestPlayerDataSave();
        ThanksText.Text = Localizer.GetText($"key_review_thanks_{starCount}");
        DoneButton.SetActive(true);
        ReviewPageButton.SetActive(GameRatingHandler.HasReviewPage);
        ShowLitStars(starCount);
    }

    private void ShowLitStars(int starCount)
    {
        const float secondsBetweenStars = 0.07f;
        foreach (var (index, litStar) in LitStars.Index())
        {
            // The index starts at 0 and the count at 1: three stars light indexes 0 to 2. Going
            // from 2 stars to 4 animates only indexes 2 and 3, after 0.14 and 0.21 seconds; going
            // back calms those two customers.
            var isSelected = index < starCount;
            if (isSelected && !litStar.Active)
                PlayLitStarAnimation(litStar, CustomersReactingToStars[index], index * secondsBetweenStars);
            else if (!isSelected && litStar.Active)
                CustomersReactingToStars[index].PlayClip("CALM", loop: true);
            // Must come after the checks above, which read the old state to find the stars that
            // change.
            litStar.SetActive(isSelected);
        }
    }

    private static void PlayLitStarAnimation(Node star, Figure reactingCustomer, float delaySeconds)
    {
        // Hides the star until its delay is over; the customer's clip does not wait for it.
        star.SetScale(0);
        _ = star.ScaleTo(1, 0.35f).SetEase(Ease.OutBack).SetDelay(delaySeconds);
        reactingCustomer.PlayClip("THANKS_ANIM");
        reactingCustomer.QueueClip("HAPPY_ANIM", loop: true);
    }
}
