namespace RibbonRoom;

public class TaskCardPool : Component
{
    private readonly List<TaskCardController> _unusedCards = [];

    public CustomerFigureData CustomerFigureData { get; } = CustomerFigureData.Load();

    public void AddNewCard(TaskCardController card, int characterIndex, string characterArtName)
    {
        card.Customer.SetCharacter(characterIndex, characterArtName);
        ReturnCardToPool(card, resetState: false);
    }

    public void ReturnCardToPool(TaskCardController card, bool resetState)
    {
        if (resetState)
            card.ForgetTask();
        card.ResetCardView();
        card.Node.SetActive(false);
        if (!_unusedCards.Contains(card))
            _unusedCards.Add(card);
    }

    /// <summary>
    /// Takes the card of the customer who belongs to the task number. If that customer is already on the strip, takes the card that was
    /// unused for the longest time. Prefers one whose customer does not belong to another open task, which may get its card next.
    /// </summary>
    public TaskCardController? TakeCardForTask(int taskNo, List<CustomerTask> openTasks, ICollection<string?> charactersToAvoid)
    {
        int wantedCharacterIndex = CustomerFigureData.GetCustomerOfTask(taskNo);
        var customersOfOpenTasks = CustomerFigureData.GetCustomersOfTasks(openTasks);
        // Prefers a card whose figure is not used by a special or timed task, because the same figure should not appear twice on the strip.
        var bestCard = _unusedCards.MinBy(card =>
            (
                HasReservedFigure: charactersToAvoid.Contains(card.Customer.CharacterFigure.Art),
                IsOtherCharacter: card.Customer.CharacterIndex != wantedCharacterIndex,
                BelongsToOpenTask: customersOfOpenTasks.Contains(card.Customer.CharacterIndex)
            )
        );
        if (bestCard == null)
            return null;
        _unusedCards.Remove(bestCard);
        bestCard.Node.SetActive(true);
        return bestCard;
    }

    /// <summary>
    /// Gives the card another customer, who has no task. It is the same one that the task gets when the game starts again.
    /// </summary>
    public void ReplaceCustomer(TaskCardController card, List<CustomerTask> openTasks)
    {
        var customersOfOpenTasks = CustomerFigureData.GetCustomersOfTasks(openTasks);
        var unusedCard = _unusedCards
            .Where(other => !customersOfOpenTasks.Contains(other.Customer.CharacterIndex))
            .MinBy(other => other.Customer.CharacterIndex);
        if (unusedCard == null)
            return;
        var (characterIndex, figure) = (card.Customer.CharacterIndex, card.Customer.CharacterFigure.Art!);
        card.Customer.SetCharacter(unusedCard.Customer.CharacterIndex, unusedCard.Customer.CharacterFigure.Art!);
        unusedCard.Customer.SetCharacter(characterIndex, figure);
        card.Customer.StartWaiting();
    }
}
