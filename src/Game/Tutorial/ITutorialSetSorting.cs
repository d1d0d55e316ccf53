namespace VevazAzovaz.Tutorial;

/// <summary>Something that knows how to stand above the tutorial's dim.</summary>
public interface ITutorialSetSorting
{
    void SetTutorialSortingData(SortingData sortingData);
    SortingData GetTutorialSortingData();
}
