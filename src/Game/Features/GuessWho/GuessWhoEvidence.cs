/*
 * Shows one clue as a card with two faces. Initialize picks the face at once, while ShowFound
 * turns the card over with an animation; both rely on Show, so that a card never mixes the two
 * faces.
 */
namespace RibbonRoom;

/// <summary>A clue. Its card turns over when its wall is done.</summary>
public sealed class GuessWhoEvidence : Component
{
    public Picture Image = null!;
    public Node QuestionMark = null!;
    public Label CheckpointText = null!;
    public Node Tick = null!;

    public int Step { get; private set; }

    public void Initialize(int step, Sprite? evidence, bool isFound)
    {
        Step = step;
        Image.Sprite = evidence;
        CheckpointText.Text = $"{step}";
        Show(isFound);
    }

    public async Task ShowFound()
    {
        await Node.ScaleTo(new Vector2(0, 1.15f), 0.18f).With(Ease.InQuad).Wait(Life);
        // The face changes while the card has no width, so the swap itself is not visible.
        Show(isFound: true);
        SoundRaiser.Raise(SoundController.Sounds.CardOpen);
        Effects.Play("CollectSparks", Node.WorldPosition);
        await Node.ScaleTo(Vector2.One, 0.3f).With(Ease.OutBack).Wait(Life);
        await Async.Delay(0.3f, Life);
    }

    private void Show(bool isFound)
    {
        Image.Node.SetActive(isFound);
        QuestionMark.SetActive(!isFound);
        Tick.SetActive(isFound);
        CheckpointText.Node.SetActive(!isFound);
    }
}
