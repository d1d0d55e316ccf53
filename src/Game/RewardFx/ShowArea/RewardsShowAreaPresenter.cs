namespace RibbonRoom;

/// <summary>The request of a running show and how far the player has tapped through it.</summary>
public sealed class RewardsShowAreaModel(ShowRequest request) : IModel
{
    public ShowRequest Request { get; } = request;
    public int PopupStep { get; set; }
}

/// <summary>Opens a rewards show, counts the player's taps and closes it.</summary>
public sealed class RewardsShowAreaPresenter : PresenterBase<RewardsShowAreaView, RewardsShowAreaModel>
{
    private const int StepCount = 2;

    private bool _isClosing;

    public static bool IsLevelUpShown => PopupManager.GetActivePopups().OfType<RewardsShowAreaView>().Any(show => show.IsLevelUp);

    public static void Open(ShowRequest request) =>
        PopupManager.Open<RewardsShowAreaPresenter>(
            show => show.Initialize(request),
            "RewardsShowAreaPopup",
            byItself: true,
            PopupParentType.HeightScaled
        );

    public void Initialize(ShowRequest request)
    {
        EventBus<RewardsShowAreaEvent.Opened>.Raise(new());
        Model = new(request);
        request.Opened?.Invoke();
        View.InitialAnimation(request).Forget();
    }

    public void OnClick()
    {
        bool isLast = Model.PopupStep + 1 >= StepCount || View.IsAnimationFinished;
        if (isLast && MasterController.Instance?.Flights.AreEpisodesSeen == false)
            return;
        Model.PopupStep++;
        if (isLast)
            Close();
        else if (Model.PopupStep == 1)
            View.PlaySecondTapAnimation();
    }

    private void Close()
    {
        if (_isClosing)
            return;
        _isClosing = true;
        try
        {
            Model.Request.Closing();
        }
        finally
        {
            // A show that stayed would cover the game for good: it takes no second closing.
            if (View.IsAlive())
                View.End();
        }
    }
}
