using System.Diagnostics.CodeAnalysis;

namespace VevazAzovaz.Popups;

public delegate void PopupOpenAction();

public delegate bool PopupOpenValidationAction();

public delegate bool PopupCanBeOpenedAction();

/// <summary>The wish for a popup: how urgent it is, where it may open, whether it is still wanted and what opens it.</summary>
public sealed class QueuedRequest
{
    public PopupType RequestedPopupType { get; set; }
    public PopupOpeningType PopupOpeningType { get; set; }
    public PriorityData PriorityData { get; set; }
    public PopupOpenAction? OpenAction { get; set; }
    public PopupOpenValidationAction? ValidAction { get; set; }

    /// <summary>A gate that keeps the request waiting, on every screen, for as long as it answers false.</summary>
    public PopupCanBeOpenedAction? CanBeOpenedAction { get; set; }

    /// <summary>Neither the player's tap nor a reward or a lesson leads to it, so it minds its manners (<see cref="PopupManners"/>).</summary>
    public bool ComesByItself { get; set; }

    /// <summary>The topic of the lesson that follows, in which nothing else opens by itself.</summary>
    public TutorialIndex Lesson { get; set; }

    /// <summary>The feature that asked, by which it can later find or withdraw its requests.</summary>
    public LocationHandler? OriginLocation { get; set; }

    /// <summary>It has something for sale.</summary>
    public bool IsOffer { get; set; }

    /// <summary>Several features may share a kind. It is the same popup again if the same place in the code opens it.</summary>
    public object Identity => (RequestedPopupType, OpenAction?.Method);

    private Rank Rank =>
        !ComesByItself ? Rank.Hers
        : IsOffer
        || RequestedPopupType
            is PopupType.StarterPack
                or PopupType.SpecialOffer
                or PopupType.SpecialAddressableOffer
                or PopupType.FeatureAddressableOffer
                or PopupType.SegmentedDailyBundle
                or PopupType.EndlessTreasure
                or PopupType.OrlansSafe
            ? Rank.Offer
        : RequestedPopupType == PopupType.Calendar ? Rank.Gift
        : RequestedPopupType == PopupType.DailyChallenge ? Rank.Daily
        : Rank.News;

    // Events know what they have said: the same kind of popup is their start and their farewell.
    public PopupRequest AsDue(int order, Action open) =>
        new(Rank, open)
        {
            Order = order,
            Lesson = Lesson,
            Key = PriorityData.PriorityLayer is PriorityLayer.RecurringEvent or PriorityLayer.BoardEvent ? this : Identity,
        };

    public IReadOnlySet<ScreenType> AvailableOnGameScenes { get; set; } = new HashSet<ScreenType>();

    public void Open() => OpenAction?.Invoke();

    public bool IsValid() => Answer(() => ValidAction?.Invoke() ?? true);

    public bool CanBeOpened(ScreenType screenType) =>
        Answer(() => CanBeOpenedAction?.Invoke() ?? true) && AvailableOnGameScenes.Contains(screenType);

    public bool TryGetLocation<T>([NotNullWhen(true)] out T? location)
        where T : LocationBase
    {
        location = OriginLocation?.GetLocation<T>();
        return location is not null;
    }

    public bool IsFrom<T>()
        where T : LocationBase => TryGetLocation<T>(out _);

    /// <summary>A question that fails means "not now", and the other requests still get their turn.</summary>
    private static bool Answer(Func<bool> question)
    {
        try
        {
            return question();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return false;
        }
    }
}
