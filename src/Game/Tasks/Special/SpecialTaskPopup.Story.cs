/*
 * Fills the story panel for each page with the customer and animates the customer out of it. The
 * three Show methods first call OpenPage, which resets what the pages share, and then add their
 * own text, animation and reward frames, so anything a page overrides must come after that call.
 * ShowAccepted also locks ContinueButton while the rewards pop in. Eject comes last, because it
 * fades the panel and moves CharHolder out to the popup's own node.
 */
namespace RibbonRoom;

// The pages with the customer: the story, the promise, and the look at the reward.
public partial class SpecialTaskPopup
{
    private const float StoryLettersPerSecond = 80;
    private const float TitleLettersPerSecond = 36;
    private const float PopSeconds = 0.4f;
    /// <summary>
    /// Seconds between the starts of two pops. It is shorter than PopSeconds, so neighbouring pops
    /// overlap.
    /// </summary>
    private const float PopStagger = 0.2f;

    public Group StoryPanel = null!;
    public Node CharHolder = null!;
    public Figure Character = null!;
    public Label Title = null!;
    public Label StoryText = null!;
    public Label RewardNote = null!;
    public Picture GoalImage = null!;
    public Node QuestionMark = null!;
    public Node RewardsCaption = null!;
    public Node RewardFrames = null!;
    public Button ContinueButton = null!;
    public Label ContinueText = null!;

    private void ShowStory()
    {
        OpenPage("key_special_task", "key_accept", showsGoal: false);
        StoryText.Key = $"key_special_task_story_{_chapter.ID}";
        StoryText.Reveal(StoryLettersPerSecond).Forget();
        Character.Play("UP_ANIM");
        Character.Queue("IDLE_ANIM", loop: true);
    }

    private void ShowRewardInfo()
    {
        OpenPage("key_order_rewards", "key_great_no_exclamation", showsGoal: true);
        // OpenPage has just shown the caption along with the goal. This page has RewardNote
        // instead, so the caption is hidden again afterwards.
        RewardsCaption.SetActive(false);
        RewardNote.Key = $"key_special_task_story_reward_popup_{_chapter.ID}";
        Character.Play("IDLE_ANIM", loop: true);
        AddRewardFrames();
    }

    private void ShowAccepted()
    {
        OpenPage("key_request_accepted", "key_start", showsGoal: true);
        Title.Reveal(TitleLettersPerSecond).Forget();
        Character.Play("HAPPY_ANIM", loop: true);
        AddRewardFrames();
        // Without rewards nothing pops in, and the button stays usable at its normal size.
        if (RewardFrames.ChildCount == 0)
            return;
        ContinueButton.Interactable = false;
        var sequence = Tween.Sequence(Node).Insert(0, Pop(GoalImage.Node)).Insert(0, Pop(RewardsCaption));
        // The button is appended as the last element, so it pops in after the rewards. With two
        // rewards the pops start at 0, 0.2 and 0.4 seconds, and the button is full size at 0.8.
        foreach (var (index, node) in RewardFrames.Children.Append(ContinueButton.Node).Index())
            sequence.Insert(index * PopStagger, Pop(node));
        sequence.OnComplete(() => ContinueButton.Interactable = true);

        static Tween Pop(Node node)
        {
            node.KillTweens();
            node.SetScale(0);
            return node.ScaleTo(1, PopSeconds).With(Ease.OutBack);
        }
    }

    /// <summary>The panel fades and the customer flies to the place of their figure on the strip.</summary>
    private Sequence Eject(Node target)
    {
        var panel = StoryPanel.Node;
        float endScale = target.WorldRect.Width / Character.Node.WorldRect.Width;
        // Scaling shrinks the offset between the holder and the figure's centre too, so the offset
        // is multiplied by endScale to make the figure, not the holder, land on the target's
        // centre. With a figure 200 wide, a target 100 wide and an offset of 40, the scale is 0.5
        // and the holder ends 20 from the centre.
        var end = target.WorldRect.Center + (CharHolder.WorldPosition - Character.Node.WorldRect.Center) * endScale;
        CharHolder.SetParent(Node);
        Character.Play("IDLE_ANIM", loop: true);
        return Tween
            .Sequence(Node)
            .Insert(0, panel.ScaleTo(1.05f, 0.16f))
            .Insert(0.16f, panel.ScaleTo(0.95f, 0.16f))
            .Insert(0.16f, StoryPanel.Fade(0, 0.16f))
            .Insert(0, Dim.Fade(0, 0.66f))
            .Insert(0.32f, CharHolder.ScaleTo(1.116f, 0.21f).With(Ease.Linear))
            .Insert(0.53f, CharHolder.ScaleTo(endScale, 0.64f).With(Ease.InOutSine))
            .Insert(0.53f, CharHolder.Move(end, 0.64f).With(Ease.InOutSine))
            .InsertCallback(1.17f, () =>
            {
                Effects.Play("TaskBurst", target.WorldRect.Center);
                SoundRaiser.RaiseButtonPress();
            });
    }

    private void OpenPage(string titleKey, string buttonKey, bool showsGoal)
    {
        StoryPanel.Node.SetActive(true);
        Character.Art = _chapter.UI.CharAnimationData;
        (Title.Key, ContinueText.Key) = (titleKey, buttonKey);
        GoalImage.Sprite = Sprite.Get(_chapter.UI.GoalImage);
        GoalImage.Node.SetActive(showsGoal);
        RewardsCaption.SetActive(showsGoal);
        QuestionMark.SetActive(!showsGoal);
        StoryText.Node.SetActive(!showsGoal);
    }

    /// <summary>
    /// Adds to the frames already there without clearing them, so it may run just once per popup.
    /// </summary>
    private void AddRewardFrames()
    {
        foreach (var prize in _chapter.Reward.Read())
        {
            var frame = Views.Create<TaskRewardRow>("StoryRewardFrame", RewardFrames);
            (frame.Icon.Sprite, frame.Amount.Text) = (prize.Picture, prize.Caption);
        }
    }
}
