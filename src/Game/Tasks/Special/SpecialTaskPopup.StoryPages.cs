/*
 * Shows the customer's pages of the popup and carries out the acceptance of the task. Each Show
 * method calls SetUpStoryPage first and then changes what differs on its page. AcceptTask stores
 * the new task in _acceptedTask, and MoveCustomerToNewCard needs it there when the next page adds
 * the card. That method runs the flight built by StartCustomerFlightToCard, swaps the flying
 * figure for the card's own one and closes the popup.
 */
namespace RibbonRoom;

public partial class SpecialTaskPopup
{
    private const float StoryGlyphsPerSecond = 80;
    private const float TitleGlyphsPerSecond = 36;
    private const float RewardPopInSeconds = 0.4f;
    private const float SecondsBetweenRewardPopIns = 0.2f;

    public Group StoryPanel = null!;
    public Node CharacterParent = null!;
    public Figure Character = null!;
    public Label Title = null!;
    public Label StoryText = null!;
    public Label RewardInfoText = null!;
    public Picture GoalImage = null!;
    public Node QuestionMarkInsteadOfGoal = null!;
    public Node RewardsHeading = null!;
    public Node RewardFramesParent = null!;
    public Button ContinueButton = null!;
    public Label ContinueText = null!;

    private void ShowStory()
    {
        SetUpStoryPage("key_special_task", "key_accept", showsGoal: false);
        StoryText.TextKey = $"key_special_task_story_{_specialTask.ID}";
        StoryText.RevealText(StoryGlyphsPerSecond).FireAndForget();
        Character.PlayClip("UP_ANIM");
        Character.QueueClip("IDLE_ANIM", loop: true);
    }

    private void ShowRewardInfo()
    {
        SetUpStoryPage("key_order_rewards", "key_great_no_exclamation", showsGoal: true);
        // Must follow SetUpStoryPage, which switches the heading on together with the goal image.
        RewardsHeading.SetActive(false);
        RewardInfoText.TextKey = $"key_special_task_story_reward_popup_{_specialTask.ID}";
        Character.PlayClip("IDLE_ANIM", loop: true);
        AddRewardFrames();
    }

    private void ShowTaskAcceptedPage()
    {
        SetUpStoryPage("key_request_accepted", "key_start", showsGoal: true);
        Title.RevealText(TitleGlyphsPerSecond).FireAndForget();
        Character.PlayClip("HAPPY_ANIM", loop: true);
        AddRewardFrames();
        // With no frames the pop-in is skipped, so the button is never locked and the goal image
        // keeps its size.
        if (RewardFramesParent.ChildCount > 0)
            PopInRewardsAndContinueButton();
    }

    private void PopInRewardsAndContinueButton()
    {
        // The button starts at scale zero and pops in last. It is unlocked only when the whole
        // sequence completes, so a tap cannot turn the page halfway through.
        ContinueButton.Interactable = false;
        var sequence = Tween.CreateSequence(Node).Insert(0, Pop(GoalImage.Node)).Insert(0, Pop(RewardsHeading));
        foreach (var (index, node) in RewardFramesParent.Children.Append(ContinueButton.Node).Index())
            sequence.Insert(index * SecondsBetweenRewardPopIns, Pop(node));
        sequence.OnComplete(() => ContinueButton.Interactable = true);

        static Tween Pop(Node node)
        {
            // Ends any running tween on the node first, which would otherwise compete with this
            // one for the scale.
            node.KillTweens();
            node.SetScale(0);
            return node.ScaleTo(1, RewardPopInSeconds).SetEase(Ease.OutBack);
        }
    }

    /// <summary>Fades out the panel while the customer flies to the new task card.</summary>
    private TweenSequence StartCustomerFlightToCard(Node target)
    {
        var panel = StoryPanel.Node;
        float endScale = target.WorldRect.Width / Character.Node.WorldRect.Width;
        var parentOffsetFromCharacter = CharacterParent.WorldPosition - Character.Node.WorldRect.Center;
        // The parent is what moves, but the figure's centre must meet the card's. The offset
        // between them shrinks with the scale: an offset of 60 at an end scale of 0.5 puts the
        // parent 30 from the target's centre.
        var endPosition = target.WorldRect.Center + parentOffsetFromCharacter * endScale;
        // From here the figure hangs on the popup's own node, so the panel's scaling and fading do
        // not affect it.
        CharacterParent.SetParent(Node);
        Character.PlayClip("IDLE_ANIM", loop: true);
        // The panel swells and is gone at 0.32 seconds. The customer then grows until 0.53 and
        // flies for 0.64, so the burst and the sound at 1.17 fall on the landing. Changing one
        // duration means moving the later start times too.
        return Tween
            .CreateSequence(Node)
            .Insert(0, panel.ScaleTo(1.05f, 0.16f))
            .Insert(0.16f, panel.ScaleTo(0.95f, 0.16f))
            .Insert(0.16f, StoryPanel.Fade(0, 0.16f))
            .Insert(0, DimBackground.Fade(0, 0.66f))
            .Insert(0.32f, CharacterParent.ScaleTo(1.116f, 0.21f).SetEase(Ease.Linear))
            .Insert(0.53f, CharacterParent.ScaleTo(endScale, 0.64f).SetEase(Ease.InOutSine))
            .Insert(0.53f, CharacterParent.Move(endPosition, 0.64f).SetEase(Ease.InOutSine))
            .InsertCallback(1.17f, () =>
            {
                VisualEffects.Play("TaskBurst", target.WorldRect.Center);
                SoundEffects.PlaySoundOfButtonPress();
            });
    }

    /// <summary>
    /// Goal image and heading are the counterpart of question mark and story text: showsGoal turns
    /// one pair on and the other off, so nothing remains from the page before.
    /// </summary>
    private void SetUpStoryPage(string titleKey, string buttonTextKey, bool showsGoal)
    {
        StoryPanel.Node.SetActive(true);
        Character.Art = _specialTask.UI.CharAnimationData;
        Title.TextKey = titleKey;
        ContinueText.TextKey = buttonTextKey;
        GoalImage.Sprite = Sprite.Get(_specialTask.UI.GoalImage);
        GoalImage.Node.SetActive(showsGoal);
        RewardsHeading.SetActive(showsGoal);
        QuestionMarkInsteadOfGoal.SetActive(!showsGoal);
        StoryText.Node.SetActive(!showsGoal);
    }

    private void AddRewardFrames()
    {
        foreach (var reward in _specialTask.PromisedOrConfiguredReward.GetValidRewards())
        {
            var frame = ViewFactory.Create<TaskRewardRow>("StoryRewardFrame", RewardFramesParent);
            frame.Icon.Sprite = reward.Sprite;
            frame.AmountText.Text = reward.AmountText;
        }
    }

    private void AcceptTask()
    {
        // Kept for the next page, where MoveCustomerToNewCard makes a card from it.
        _acceptedTask = SpecialTaskSaveUpdater.AcceptTask(_specialTask, _board.PlayerSave, _board.BoardData);
        TaskStrip.Icons.DestroySpecialTaskIcons();
    }

    private async Task MoveCustomerToNewCard()
    {
        // The card is added hidden but already has a place on the strip, which gives the flight
        // its target while the customer is not seen twice.
        var card = TaskStrip.CustomerTaskController.CardFactory.AddHiddenSpecialTaskCard(_acceptedTask!);
        await Async.WaitForNextFrame(DestroyToken);
        TaskStrip.ScrollToEntry(card.Node);
        // Ends the card's movement, so that the customer flies to the final position of the card.
        card.VisibleContent!.KillTweens(complete: true);
        await StartCustomerFlightToCard(card.Customer.CharacterFigure.Node).WaitForEnd(DestroyToken);
        // The flown figure goes and the card appears in the same step, so the card's own customer
        // seems to be the one that landed.
        CharacterParent.Destroy();
        card.SetCardVisible(true);
        card.Customer.StartWaiting();
        OnCloseClicked();
    }
}
