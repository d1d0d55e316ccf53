/*
 * Turns a tap on a star into a saved rating, a matching thank-you text and a reaction from the
 * jury. Initialize comes first: it hides both buttons, which appear only after a rating, and keeps
 * the task count for ClosePopupClick. The player may tap again, and Rate then overwrites the stars
 * and animates only the difference.
 */
namespace RibbonRoom;

/// <summary>Five stars and a jury of customers: each star wins one of them over. The stars stay in the player's record.</summary>
public sealed class ReviewPopup : BasePopup
{
    public List<Button> Stars = [];
    public List<Node> Lit = [];
    public List<Figure> Jury = [];
    public Label ThanksText = null!;
    public Node DoneButton = null!;
    public Node StoreButton = null!;

    private int _tasks;

    public override string GetName() => "review";

    public void Initialize(int tasks)
    {
        _tasks = tasks;
        foreach (var (place, star) in Stars.Index())
            star.Clicked += () => Rate(place + 1);
        DoneButton.SetActive(false);
        StoreButton.SetActive(false);
    }

    public void OnStoreClick()
    {
        Device.OpenAddress(BuildConfig.Instance.ReviewUrl);
        ClosePopupClick();
    }

    public override void ClosePopupClick()
    {
        // Runs on closing even if no star was chosen.
        CurrentGame.Player!.IncreaseReviewRequestCount(_tasks);
        Close();
    }

    private void Rate(int stars)
    {
        CurrentGame.Player!.ReviewStars = stars;
        EventBusRaiser.SaveBoard();
        ThanksText.Text = Localizer.Text($"key_review_thanks_{stars}");
        DoneButton.SetActive(true);
        // Without a review address the button stays hidden, and only closing is left.
        StoreButton.SetActive(BuildConfig.Instance.ReviewUrl != "");
        foreach (var (place, lit) in Lit.Index())
        {
            // After 5 stars, a tap on the third keeps places 0 to 2 as they are and calms the
            // customers at 3 and 4.
            var isOn = place < stars;
            if (isOn && !lit.Active)
                WinOver(lit, Jury[place], place * 0.07f);
            else if (!isOn && lit.Active)
                Jury[place].Play("CALM", loop: true);
            lit.SetActive(isOn);
        }
    }

    private static void WinOver(Node star, Figure customer, float delay)
    {
        star.SetScale(0);
        _ = star.ScaleTo(1, 0.35f).With(Ease.OutBack).Delay(delay);
        customer.Play("THANKS_ANIM");
        customer.Queue("HAPPY_ANIM", loop: true);
    }
}
